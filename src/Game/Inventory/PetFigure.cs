using System.Numerics;

namespace Game;

/// <summary>Pets that stand beside a figure on a screen.</summary>
internal static class PetFigure
{
    /// <summary>How the figures breathe differs a little from one to the other; it must not draw from the game's numbers.</summary>
    private static readonly Random moods = new();

    /// <summary>Nothing is left of the pet but its looks.</summary>
    public static SceneObject Stand(PetItemData look, Transform place)
    {
        var pet = look.petPrefab!.Instantiate(place.Position, Quaternion.Identity, place);
        pet.Name = look.petPrefab.Name;
        pet.Get<QVFollower>()?.Remove();
        pet.Get<QVActor>()?.Remove();
        pet.Get<ZavikAnimator>()?.Remove();
        pet.Get<Body>()?.Remove();
        pet.Get<PathAgent>()?.Remove();
        pet.Transform.LocalPosition = new(0, look.yAdditionOnUiDisplay, 0);
        pet.Transform.LocalScale = look.scaleOnUiDisplay;
        // As the figure stands.
        pet.Transform.EulerAngles = new(0, 168, 0);
        foreach (var particles in pet.GetAllInChildren<ParticleSystem>())
            if (particles.Object.Layer == Layer.UI)
                particles.Play();
            else
                particles.Remove();
        foreach (var animator in pet.GetAllInChildren<Animator>())
        {
            animator.Speed = 0.75f + moods.NextSingle() * 0.35f;
            animator.Play(animator.CurrentState().Name, normalizedTime: moods.NextSingle());
        }
        place.Object.SetLayer(Layer.UI);
        return pet;
    }
}
