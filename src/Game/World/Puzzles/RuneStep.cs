namespace Game;

/// <summary>A plate of a rune puzzle. Its first mesh is the glowing symbol.</summary>
public class RuneStep : ProximityRing
{
    public const float Glow = 1.5f;
    public static readonly Color Dark = new(0, 0, 0), Right = new(0, 0.7f, 1), Wrong = new(1, 0.2f, 0.2f), Solved = new(0.4f, 1, 0);

    /// <summary>Position in the right order, from 0.</summary>
    public int runeIndex;

    private RunePuzzleController? puzzleController;
    private Material instancedMaterial = null!;

    protected override void Created() => instancedMaterial = Object.GetInChildren<MeshRenderer>()!.OwnMaterial();

    protected override void FirstFrame()
    {
        puzzleController = Object.GetInParents<RunePuzzleController>();
        if (puzzleController is not { puzzleState: PuzzleState.Unlocked or PuzzleState.Completed })
            ResetVisual();
    }

    /// <summary>
    /// The plate ignores a hero who is placed on it, for example after a restart. While the puzzle shows a mistake, he can only choose the first plate.
    /// </summary>
    protected override bool CanBeUsed() => HasWalkedHere && puzzleController.Alive() && (!puzzleController.puzzleLocked || runeIndex == 0);

    protected override void Begin() => puzzleController!.OnRuneStepped(this);

    public void Press(Action onPressed) => Fill(1, onPressed, maxDistanceSquared: 4, upOffset: 1.75f);

    public void SetColor(Color color, float intensity)
    {
        instancedMaterial.BaseColor = color;
        instancedMaterial.Emission = new(color.R * intensity, color.G * intensity, color.B * intensity, color.A * intensity);
    }

    public void ResetVisual() => SetColor(Dark, 0);
}
