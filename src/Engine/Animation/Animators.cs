namespace Engine;

/// <summary>Advances all animators and fires the events of their clips.</summary>
internal static partial class Animators
{
    private static readonly List<Animator> animators = [];

    public static void Add(Animator animator)
    {
        if (animator.IsListed)
            return;
        animator.IsListed = true;
        animators.Add(animator);
    }

    public static void Run()
    {
        int count = animators.Count, kept = 0;
        for (int i = 0; i < count; i++)
        {
            var animator = animators[i];
            if (!animator.IsActiveAndEnabled)
            {
                animator.IsListed = false;
                continue;
            }
            animators[kept++] = animator;
            float step = animator.UsesRealTime ? Time.RealStep : Time.Step;
            if (step > 0)
                Lifecycle.Call(animator, step == Time.Step ? static a => ((Animator)a).Advance(Time.Step) : static a => ((Animator)a).Advance(Time.RealStep));
        }
        animators.RemoveRange(kept, count - kept);
    }

    public static void Reset() => animators.Clear();
}
