namespace Game;

public enum StarBenefitType
{
    StatBoost = 0,
    SpecialEffect = 1,
}
