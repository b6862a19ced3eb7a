using Follower = Game.QVFollowerController.Follower;

namespace Game;

// The archer's beasts. The follower controller leads them; here stands when they exist and how strong they are.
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

    /// <summary>A bear. Called again it only changes his strength.</summary>
    public void DireFrenzyEnable(TalentEffectParams parameters)
    {
        this.OnceSoon(nameof(DireFrenzyEnable), Spawn);
        HearOfResets(DireFrenzyDisable);

        void Spawn()
        {
            float power = PackPower(parameters.power);
            if (!direFrenzyActive && followerController is { } followers
                && Call(followers, IsPack ? "DirePackWolf" : "DireFrenzyBear", parameters.talentId) is { } beast)
                (direFrenzyActive, direFrenzyBear) = (true, beast);
            direFrenzyBear?.power = power;
        }
    }

    public void DireFrenzyDisable()
    {
        this.StopCall(nameof(DireFrenzyEnable));
        StopHearingOfResets(DireFrenzyDisable);
        if (!direFrenzyActive || followerController is not { } followers)
            return;
        SendAway(followers, direFrenzyBear);
        (direFrenzyActive, direFrenzyBear) = (false, null);
    }

    /// <summary>A wolf and a boar. Called again it only changes their strength.</summary>
    public void DirePackEnable(TalentEffectParams parameters)
    {
        this.OnceSoon(nameof(DirePackEnable), Spawn);
        HearOfResets(DirePackDisable);

        void Spawn()
        {
            float power = PackPower(parameters.power);
            if (!direPackActive && followerController is { } followers)
            {
                direPackActive = true;
                direPackWolf = Call(followers, "DirePackWolf", parameters.talentId);
                direPackBoar = Call(followers, IsPack ? "DirePackWolf" : "DirePackBoar", parameters.talentId);
            }
            direPackWolf?.power = power;
            direPackBoar?.power = power;
        }
    }

    public void DirePackDisable()
    {
        this.StopCall(nameof(DirePackEnable));
        StopHearingOfResets(DirePackDisable);
        if (!direPackActive || followerController is not { } followers)
            return;
        SendAway(followers, direPackWolf);
        SendAway(followers, direPackBoar);
        (direPackActive, direPackWolf, direPackBoar) = (false, null, null);
    }

    /// <summary>A further wolf for some seconds, if an item allows it.</summary>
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
                SendAway(followers, wolf);
                additionalWolves.Remove(wolf);
            },
            GetTalentModifierValue("AlphaWolfSummon", 1));
    }

    /// <summary>An item turns all beasts into wolves and makes them stronger.</summary>
    private bool IsPack => IsTalentModifierExists("AlphaPack");

    private float PackPower(float power) => power + ST.Percent(power, GetTalentModifierValue("AlphaPack", 0));

    private static Follower? Call(QVFollowerController followers, string template, int talentId)
    {
        if (ST.MasteryManager.GetTalentPrefab(template) is not { } beast)
            return null;
        var called = followers.Spawnfollower(beast);
        called.followerComponent.Name = GetDamageSourceKey(talentId);
        return called;
    }

    private static void SendAway(QVFollowerController followers, Follower? beast)
    {
        if (beast is not null && beast.followerComponent.Alive())
            followers.DeleteFollower(beast);
    }
}
