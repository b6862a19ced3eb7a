namespace Game;

/// <summary>Shows progress as a row of lanterns: one for each step, lit if the step has been reached.</summary>
public sealed class LanternLevel : Component
{
    [Authored] private int lit = 1, stepCount = 5;

    /// <summary>Template of a lantern. If its step hasn't been reached, its child "Light" is hidden and the rest is gray.</summary>
    public SceneObject lantern = null!;

    public int Lit => lit;

    public void Show(int reached, int steps)
    {
        lit = reached;
        stepCount = steps;
        for (int i = Transform.Children.Count; i < steps; i++)
            lantern.Instantiate(Transform);
        for (int i = 0; i < Transform.Children.Count; i++)
        {
            var copy = Transform.Children[i].Object;
            copy.Active = i < steps;
            copy.Find("Light")!.Active = i < reached;
            copy.ShowGray(i >= reached);
        }
    }

    protected override void Activated() => Show(lit, stepCount);
}
