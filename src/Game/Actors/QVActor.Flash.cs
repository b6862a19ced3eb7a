namespace Game;

public partial class QVActor
{
    private Action? endFlashCooldown;

    /// <summary>The body lights up under a hit: bosses a little, others in full.</summary>
    private void FlashFromHit()
    {
        if (isDead || !SaveManager.options.screenFlashesOn || isSpecialEffectHitOnCd || !isSpecialEffectHit && team == CharacterTeam.Player)
            return;
        if (rendererComponent.Alive())
            ST.AnimateSkinColorFromSingle(
                rendererComponent, _defaultSkinColor, Color.White, isSpecialEffectHit ? 0.1f : 0.15f, textureImpactFrom: isSpecialEffectHit ? 0.95f : 0);
        isSpecialEffectHitOnCd = true;
        this.CallAfter(endFlashCooldown ??= () => isSpecialEffectHitOnCd = false, isSpecialEffectHit ? Rng.Between(0.05f, 0.15f) : 0.15f);
    }
}
