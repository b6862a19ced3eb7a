using System.Numerics;

namespace Game;

/// <summary>Creates 3D models of pets for windows.</summary>
internal static class PetFigure
{
    /// <summary>Varies the speed of the pets' animations. Separate from <see cref="Rng"/>, so that windows don't affect the game's random numbers.</summary>
    private static readonly Random animationRandom = new();

    /// <summary>Creates a pet without behavior, only for display.</summary>
    public static SceneObject Create(PetItemData look, Transform place)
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
        // The same direction as the hero's 3D model.
        pet.Transform.EulerAngles = new(0, 168, 0);
        foreach (var particles in pet.GetAllInChildren<ParticleSystem>())
            if (particles.Object.Layer == Layer.UI)
                particles.Play();
            else
                particles.Remove();
        foreach (var animator in pet.GetAllInChildren<Animator>())
        {
            animator.Speed = 0.75f + animationRandom.NextSingle() * 0.35f;
            animator.Play(animator.CurrentState().Name, normalizedTime: animationRandom.NextSingle());
        }
        place.Object.SetLayer(Layer.UI);
        return pet;
    }
}
