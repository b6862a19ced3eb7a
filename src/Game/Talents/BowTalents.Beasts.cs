using Follower = Game.QVFollowerController.Follower;

namespace Game;

// Beasts that fight for the owner. The follower controller moves them; this file summons and dismisses them, and sets their power.
public partial class BowTalents
{
    public const int maxAdditionalWolves = 5;
    private const float AdditionalWolfPower = 200;

    [NotAuthored] public bool direFrenzyActive;
    [NotAuthored] public Follower? direFrenzyBear;
    [NotAuthored] public bool direPackActive;
    [NotAuthored] public Follower? direPackWolf;
    [NotAuthored] public Follower? direPackBoar;
    public readonly List<Follower> additionalWolves = [];

    private Call frenzyCall, packCall;

    /// <summary>Summons a bear. If called again, only updates its power.</summary>
    public void DireFrenzyEnable(TalentEffectParams parameters)
    {
        frenzyCall = this.OnceSoon(Spawn);
        SubscribeToResets(DireFrenzyDisable);

        void Spawn()
        {
            float power = PackPower(parameters.power);
            if (!direFrenzyActive && followerController is { } followers
                && Summon(followers, IsPack ? "DirePackWolf" : "DireFrenzyBear", parameters.talentId) is { } beast)
            {
                direFrenzyActive = true;
                direFrenzyBear = beast;
            }
            direFrenzyBear?.power = power;
        }
    }

    public void DireFrenzyDisable()
    {
        frenzyCall.Cancel();
        if (!direFrenzyActive || followerController is not { } followers)
            return;
        Dismiss(followers, direFrenzyBear);
        direFrenzyActive = false;
        direFrenzyBear = null;
    }

    /// <summary>Summons a wolf and a boar. If called again, only updates their power.</summary>
    public void DirePackEnable(TalentEffectParams parameters)
    {
        packCall = this.OnceSoon(Spawn);
        SubscribeToResets(DirePackDisable);

        void Spawn()
        {
            float power = PackPower(parameters.power);
            if (!direPackActive && followerController is { } followers)
            {
                direPackActive = true;
                direPackWolf = Summon(followers, "DirePackWolf", parameters.talentId);
                direPackBoar = Summon(followers, IsPack ? "DirePackWolf" : "DirePackBoar", parameters.talentId);
            }
            direPackWolf?.power = power;
            direPackBoar?.power = power;
        }
    }

    public void DirePackDisable()
    {
        packCall.Cancel();
        if (!direPackActive || followerController is not { } followers)
            return;
        Dismiss(followers, direPackWolf);
        Dismiss(followers, direPackBoar);
        direPackActive = false;
        direPackWolf = null;
        direPackBoar = null;
    }

    /// <summary>Temporarily summons another wolf, if an equipped item allows it.</summary>
    public void SummonAdditionalWolf()
    {
        if (additionalWolves.Count >= maxAdditionalWolves || !IsTalentModifierExists("AlphaWolfSummon") || followerController is not { } followers
            || ST.MasteryManager.GetTalentPrefab("DirePackWolf") is not { } template)
            return;
        var wolf = followers.Spawnfollower(template);
        wolf.power = AdditionalWolfPower;
        wolf.followerComponent.Name = "Alpha Summoned Wolf";
        additionalWolves.Add(wolf);
        this.CallAfter(
            () =>
            {
                Dismiss(followers, wolf);
                additionalWolves.Remove(wolf);
            },
            GetTalentModifierValue("AlphaWolfSummon", 1));
    }

    /// <summary>Whether an equipped item turns all beasts into wolves and makes them stronger.</summary>
    private bool IsPack => IsTalentModifierExists("AlphaPack");

    private float PackPower(float power) => power + ST.Percent(power, GetTalentModifierValue("AlphaPack", 0));

    private static Follower? Summon(QVFollowerController followers, string template, int talentId)
    {
        if (ST.MasteryManager.GetTalentPrefab(template) is not { } beast)
            return null;
        var summoned = followers.Spawnfollower(beast);
        summoned.followerComponent.Name = GetDamageSourceKey(talentId);
        return summoned;
    }

    private static void Dismiss(QVFollowerController followers, Follower? beast)
    {
        if (beast is not null && beast.followerComponent.Alive())
            followers.DeleteFollower(beast);
    }
}
