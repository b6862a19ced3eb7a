namespace Engine;

/// <summary>Advances all animators and fires the events of their clips.</summary>
internal static class Animators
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
            if (Time.Step > 0)
                Lifecycle.Call(animator, static a => ((Animator)a).Advance(Time.Step));
        }
        animators.RemoveRange(kept, count - kept);
    }

    public static void Reset() => animators.Clear();
}
