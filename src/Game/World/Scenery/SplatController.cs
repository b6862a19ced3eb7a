using System.Collections;

namespace Game;

/// <summary>A colored spot that fades out.</summary>
public class SplatController : Component
{
    public SpriteRenderer splatRenderer = null!;
    public List<Sprite> sprites = [];
    [NotAuthored] public float duration = 2;
    [NotAuthored] public float currentTime;

    protected override void FirstFrame()
    {
        splatRenderer.Sprite = Rng.Pick(sprites);
        float size = Rng.Between(0.75f, 1.25f);
        Transform.TweenScale(size, 0.15).From(size / 2);
        duration = Rng.Between(0.3f, 0.6f);
        Run(Fade());
    }

    private IEnumerator Fade()
    {
        yield return Wait.Seconds(1.1);
        float alpha = splatRenderer.Alpha;
        for (; currentTime < duration; currentTime += Time.Step)
        {
            splatRenderer.Alpha = Math.Max(0, alpha + 0.1f - currentTime / duration);
            yield return null;
        }
        Object.Destroy();
    }
}
