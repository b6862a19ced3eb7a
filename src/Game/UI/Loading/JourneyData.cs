namespace Game;

/// <summary>Data for loading screens: what they show while the hero travels to a place.</summary>
[DataFolder("journeys")]
public sealed class JourneyData : DataAsset
{
    /// <summary>Keys are scene names such as "World1", and for the labyrinth its environments, such as "LabyrinthForest".</summary>
    public OrderedDictionary<string, Place> places = [];

    public sealed class Place
    {
        /// <summary>Name of the <see cref="Land"/> that defines the colors of the sky and the ground.</summary>
        public string land = "";
        public Sprite? landmark, inhabitant;
    }
}
