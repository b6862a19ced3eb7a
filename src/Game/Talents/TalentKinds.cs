namespace Game;

public enum TalentEffectType
{
    StatEffect = 0,
    SpecificAttackEffect = 1,
    OnGetHitEffect = 2,
    ConditionalEffect = 3,
    OnDamageDoneEffect = 4,
}

public enum ConditionalEffectCondition
{
    DuringAura = 0,
    AfterAura = 1,
    IsHpBelow = 2,
    IsHpHigher = 3,
    OnSelected = 4,
    OnEnemyKill = 5,
    OnStatAbilityTrigger = 6,
    OnActiveTargetAbove = 7,
    OnActiveTargetBelow = 8,
    IsSingleTargetFight = 9,
    JustTriggerMethodOnSelect = 10,
}

/// <summary>The component that contains an effect's ability.</summary>
public enum SpecialEffectSource
{
    CoreAbilities = 0,
    TalentAbilities = 1,
}
