using System.Numerics;

namespace Game;

public partial class QVActor
{
    private const double BarEnd = 0.1;

    /// <summary>Height of the health bar above actors without a visible body, in units.</summary>
    private const float DefaultBarHeight = 3;

    public virtual void AddHpBar()
    {
        if (!this.Alive() || hpBar.Alive() || team == CharacterTeam.Enemy && !SaveManager.options.showMonsterHealthBars)
            return;
        hpBar = ST.ContentManager.InstantiatePrefabNonAsync("HpBar", Transform.Position, Quaternion.Identity)?.Get<HpBarController>();
        if (hpBar is null)
            return;
        hpBar.upOffset = rendererComponent.Alive() ? rendererComponent.RestingBounds.Size.Y : DefaultBarHeight;
        hpBar.ownerTransform = Transform;
        hpBar.SetPos();
        UpdateHpBar();
    }

    public virtual void RemoveHpBar()
    {
        if (hpBar.Alive())
            hpBar.Object.Destroy(BarEnd);
        hpBar = null;
    }

    public virtual void UpdateHpBar()
    {
        if (hpBar.Alive())
            hpBar.UpdateHpBar(stats.GetActualStatCapped(Stat.CurrentHp), stats.GetActualStatCapped(Stat.MaxHp));
    }
}
