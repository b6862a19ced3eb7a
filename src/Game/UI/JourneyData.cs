namespace Game;

/// <summary>What one sees on the way to a place.</summary>
[DataFolder("journeys")]
public sealed class JourneyData : DataAsset
{
    /// <summary>By their scenes; the looks of the labyrinth by their names.</summary>
    public OrderedDictionary<string, Place> places = [];

    public sealed class Place
    {
        /// <summary>Gives its sky and its ground.</summary>
        public string land = "";
        public Sprite? landmark, inhabitant;
    }
}
