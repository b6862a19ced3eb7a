using System.Numerics;
using static Game.ProfessionSettings;

namespace Game;

// Whoever stands at a node gathers from it; whoever goes, is hit or climbs stops and gets nothing.
public partial class ProfessionController
{
    private const string ProfessionSpeed = "ProfessionSpeed";
    private const int ToolLayer = 4;
    private const float RefusalRest = 6, ExplanationRest = 3, Breath = 0.3f;
    private const float HitLife = 4;
    private const float TurnSpeed = 20;
    private const float ropeThrowSpeed = 5;
    private const int LinePoints = 11;

    /// <summary>The hero gathers right now.</summary>
    [NotAuthored] public bool PerformingAction;

    /// <summary>For a moment after that.</summary>
    [NotAuthored] public bool JustPerformedAction;

    /// <summary>What he gathers from, or did last.</summary>
    [NotAuthored] public ProfessionInteractable? activeProfessionInteractable;

    /// <summary>How far the line has flown, 0 to 1.</summary>
    [NotAuthored] public float ropeProgress;

    [NotAuthored] public bool CanDrawFishingLine;
    [NotAuthored] public SceneObject? fishingBobber;
    private bool playerKnowHowToMessageOnCooldown;

    /// <summary>Has told why it cannot be worked on, and says it again when he comes back.</summary>
    private ProfessionInteractable? refusing;

    public bool canPerform =>
        !PerformingAction && !JustPerformedAction && Hero.CanOperate && !IsFighting
        && Hero.currentState != Hero.Climbing && !Hero.IsCarried && Hero.currentState != Hero.Jumping;

    /// <summary>Practice dummies never fall: whoever waited for that would never get to work.</summary>
    private static bool IsFighting =>
        Hero.IsAttacking()
        && !(Hero.targeter.activeTargets is { Count: > 0 } targets && targets.All(static target => target is Enemy { isTestDummy: true }));

    public bool IsPerformingAction() => PerformingAction;

    public bool IsJustPerformedAction() => JustPerformedAction;

    public ProfessionInteractable? GetActiveProfessionInteractable() => activeProfessionInteractable;

    /// <summary>Nobody has to touch anything: to stand beside a node is enough.</summary>
    public void OnPlayerTriggerStay(Collider other)
    {
        if (initialized && Hero.isJoystickMoving)
            refusing = null;
        // Whoever rides past stays in the saddle.
        if (!initialized || other.Object.Tag != ProfessionInteractable.Tag || !canPerform || Hero.isUsingMountAnimations && Hero.isJoystickMoving
            || other.Object.GetInParents<ProfessionInteractable>() is not { isReady: true, isUsed: false } node
            || !GetProfessionSaveData(node.Profession).IsEnabled)
            return;
        if (!PlayerKnowHowTo(node.Profession))
        {
            // He only passes by.
            if (!Hero.isJoystickMoving)
                Explain(node.Profession);
        }
        else if (GetRequiredLaborFor(node) > ProfessionData.laborPoints && !IsAskedFor(node.Profession))
        {
            if (!MayRefuse(node, laborNotificationOnCooldown))
                return;
            LaborNotification(ST.Text("not_enough_labor"), true);
            StartLaborNotificationCooldown(RefusalRest);
        }
        else
            PerformSkillAction(node.nodeType, node);
    }

    /// <summary>For whoever waits for it the weary find some strength: a quest would rest for up to an hour.</summary>
    private static bool IsAskedFor(ProfessionType profession) => ST.QuestManager.IsAskedFor(
        task => task.type == QuestObjectiveType.PerformProfessionAction && task.professionType == profession
            || task.type == QuestObjectiveType.HaveCurrency && GetProfessionRelatedCurrencies(profession).Contains(task.targetCurrencyType));

    /// <summary>
    /// A node says at once why it cannot be worked on. It repeats that only when the feed has been quiet and the hero has been at another one.
    /// </summary>
    private bool MayRefuse(ProfessionInteractable node, bool linesRest)
    {
        if (node.hasRefused && (linesRest || refusing == node))
            return false;
        refusing = node;
        return node.hasRefused = true;
    }

    private void Explain(ProfessionType profession)
    {
        if (playerKnowHowToMessageOnCooldown)
            return;
        playerKnowHowToMessageOnCooldown = true;
        this.CallAfter(() => playerKnowHowToMessageOnCooldown = false, ExplanationRest);
        ST.FloatingTextManager.ShowFloatingText(
            Hero.Transform.Position, ST.Text(GetProfessionDefinition(profession).youDontKnowMessageKey), 2.75f, 7.75f, color: Color.White,
            type: FloatingTextType.Notification, snapTo: Hero.Transform);
    }

    public static uint GetRequiredLaborFor(ProfessionInteractable node) => LaborFor(GetExperienceForNodeRank(GetNodeRankFor(node.nodeType)));

    private static uint LaborFor(int experience) => (uint)Math.Max(0, experience * SkillGainToLaborCostRatio);

    public void PerformSkillAction(ResourceNodeType nodeType, ProfessionInteractable node)
    {
        var required = GetRequiredRankFor(nodeType);
        if (GetProfessionRankFor(node.Profession) >= required)
            OnSkillStart(GetSkillDuration(node.Profession), node.Profession, node);
        else if (MayRefuse(node, skillNotificationOnCooldown))
        {
            SkillNotification(GetNotEnoughSkillMessageFor(node.Profession, required), true);
            StartSkillNotificationCooldown(RefusalRest);
        }
    }

    public void OnSkillStart(float skillDuration, ProfessionType profession, ProfessionInteractable node)
    {
        if (PerformingAction)
            return;
        activeProfessionInteractable = node;
        Hero.OnProfessionHit += OnProfessionAnimationHit;
        PerformingAction = Hero.rotationBeingChangedExternally = true;
        // He works on his own feet.
        Hero.HideMount(true);
        Hero.HolsterWeapons(true);
        Hero.charTypeReferences.animatorComponent.SetFloat(ProfessionSpeed, 1 + MathF.Min(0.125f * (int)GetProfessionRankFor(profession), 5));
        PlayProfessionAnimation(profession);
        Hero.charTypeReferences.EnableProfessionTool(profession);
        ST.UIManager.RadialProgress(
            skillDuration, 0, Hero.Transform.Position, () => Complete(node), node.Transform, Hero.Transform, iconKey: GetIconKeyForProfession(profession),
            onCancel: OnSkillEnd, distanceCheck: GetDistanceForProfession(profession));
    }

    public void PlayProfessionAnimation(ProfessionType profession) => PlayWithTool(GetProfessionDefinition(profession).animationName);

    private static void PlayWithTool(string animation) =>
        Hero.animator.PlayAnim(animation, isSpammable: true, isUnInterruptable: true, isForced: true, layer: ToolLayer);

    /// <summary>At each stroke of the tool.</summary>
    public void OnProfessionAnimationHit()
    {
        if (activeProfessionInteractable is not { } node || !node.Alive())
            return;
        node.OnHit();
        var definition = GetProfessionDefinition(node.Profession);
        var tip = (Hero.charTypeReferences.GetProfessionToolTip(node.Profession) ?? node.Transform).Position;
        if (node.Profession == ProfessionType.Fishing)
        {
            CastLine(tip, node.Transform.Position).Forget();
            tip = node.Transform.Position;
        }
        ShowHit(definition, tip);
        ST.AudioManager.PlaySound(definition.animationHitSound);
    }

    private static void ShowHit(ProfessionPrefabData.ProfessionDefinition definition, Vector3 place)
    {
        if (Templates.Get(definition.animationHitVfx.Key) is { } effect)
            ST.GameplayManager.ShowVfx(effect, place, Quaternion.Identity, HitLife);
    }

    private async Task CastLine(Vector3 tip, Vector3 target)
    {
        if (Hero.charTypeReferences.GetProfessionToolComponent<LineRenderer>(ProfessionType.Fishing) is { } line)
            line.SetPoints(tip, tip);
        (CanDrawFishingLine, ropeProgress) = (true, 0);
        var bobber = await ST.ContentManager.InstantiatePrefab("FishingBobber", target);
        // He may have stopped or cast again meanwhile.
        fishingBobber.OrNull()?.Destroy();
        fishingBobber = bobber;
        if (!CanDrawFishingLine)
            bobber?.Destroy();
    }

    private void HandleFishingLineRenderer()
    {
        if (!PerformingAction || !CanDrawFishingLine || activeProfessionInteractable is not FishingNode node || !node.Alive()
            || Hero.charTypeReferences.GetProfessionToolComponent<LineRenderer>(ProfessionType.Fishing) is not { } line
            || Hero.charTypeReferences.GetProfessionToolTip(ProfessionType.Fishing) is not { } tool)
            return;
        // It flies out high and then hangs through.
        float flown = Math.Clamp(ropeProgress, 0, 1);
        var from = tool.Position;
        var to = Vector3.Lerp(from, node.Transform.Position, flown);
        var middle = (from + to) / 2 + Vector3.UnitY * (3.5f - 5.25f * flown);
        Span<Vector3> points = stackalloc Vector3[LinePoints];
        for (int i = 0; i < LinePoints; i++)
        {
            float t = i / (LinePoints - 1f);
            points[i] = (1 - t) * (1 - t) * from + 2 * (1 - t) * t * middle + t * t * to;
        }
        line.SetPoints(points);
        line.Enabled = true;
        ropeProgress = Math.Clamp(ropeProgress + Time.Step * ropeThrowSpeed, 0, 1);
    }

    /// <summary>He looks at what he works on, level as he stands.</summary>
    private void HandlePlayerRotationOverride()
    {
        if (!PerformingAction || activeProfessionInteractable is not { } node || !node.Alive() || Hero.isUsingMountAnimations)
            return;
        var way = (node.Transform.Position - Hero.Transform.Position).Flat();
        if (way.LengthSquared() > 0.0001f)
            Hero.rb.Rotation = Quaternion.Slerp(Hero.rb.Rotation, Rotations.Look(way), Math.Clamp(Time.Step * TurnSpeed, 0, 1));
    }

    // The ring is full.

    private void Complete(ProfessionInteractable node)
    {
        if (!node.Alive())
        {
            OnSkillEnd();
            return;
        }
        node.Used();
        OnResourceNodeCollected?.Invoke(node.spawnPoint);
        OnSkillSuccess(node.Profession, GetNodeRankFor(node.nodeType), node.nodeType);
    }

    public void OnSkillSuccess(ProfessionType profession, ItemRank nodeLevel, ResourceNodeType nodeType)
    {
        if (profession == ProfessionType.Fishing && activeProfessionInteractable.OrNull() is { } node)
            ShowHit(GetProfessionDefinition(profession), node.Transform.Position);
        int experience = GetExperienceForNodeRank(nodeLevel);
        OnSkillEnd();
        GainSkill(profession, experience);
        RewardNodeType(nodeType, nodeLevel);
        OnProfessionSkillComplete?.Invoke(profession);
    }

    public void GainSkill(ProfessionType profession, int experience)
    {
        var saved = GetProfessionSaveData(profession);
        ConsumeLaborPoints(LaborFor(experience));
        RewardCharacterExperience(experience * SkillGainToCharXpPercentRatio);
        if (saved.Rank > ProfessionRank.Paragon)
            return;
        int gained = 2 * (int)(GetProfessionDefinition(profession).skillGainMultiplier * experience);
        saved.Experience += gained;
        OnProfessionSkillGain?.Invoke(profession);
        SkillNotification(ST.Text("profession_gained_skill", gained, GetProfessionName(profession)), true);
        while (saved.Rank < ProfessionRank.Legendary && GetExperienceRequiredForRank(saved.Rank) is var required && saved.Experience >= required)
        {
            saved.Experience -= required;
            saved.Rank++;
            Celebrate(profession, saved.Rank);
        }
    }

    private void Celebrate(ProfessionType profession, ProfessionRank rank)
    {
        string name = GetProfessionName(profession), message = ST.Text("profession_rank_up", GetProfessionRankName(rank), name);
        SkillNotification(message, true);
        OnProfessionRankUp?.Invoke(profession);
        ST.GameplayManager.CalculatePlayerPower();
        ST.UIManager.ShowLevelUp(true, $"{ST.Text("profession")} {ST.Text("level_up")}", $"{name} / {GetProfessionRankName(rank)}",
            [new() { resultIcon = GetProfessionDefinition(profession).coloredIcon, resultLine1 = name, resultLine2 = message }]);
        Templates.Get("TemporaryLevelUp")?.Instantiate(Hero.Transform.Position).Destroy(2);
        ST.AudioManager.PlaySound("PlayerLevelUp");
    }

    /// <param name="skillGainToCharXpPercentRatio">In percent of what the hero's level asks for.</param>
    public void RewardCharacterExperience(float skillGainToCharXpPercentRatio)
    {
        var level = ST.GameplayManager.playerLevelController;
        float gain = skillGainToCharXpPercentRatio / 100 * level.RequiredXpForNextLevel();
        level.GainXp(gain + ST.Percent(gain, Hero.stats.GetActualStatCapped(Stat.XPBuff)));
    }

    public void RewardNodeType(ResourceNodeType nodeType, ItemRank nodeRank)
    {
        foreach (var (currency, amount) in Node(nodeType).rewards)
            ST.CurrencyManager.AddAmount(currency, Rng.Whole(amount.minAmount, amount.maxAmount));
        if (nodeRank >= ItemRank.Ascended)
            ST.SaveManager.ForcedRemoteAndLocalSave();
        else
            ST.SaveManager.SaveAll_Local(nodeRank >= ItemRank.Rare);
    }

    // However it ended.

    public void OnSkillEnd()
    {
        if (!PerformingAction)
            return;
        Hero.OnProfessionHit -= OnProfessionAnimationHit;
        Hero.charTypeReferences.DisableAllProfessionTools();
        PerformingAction = CanDrawFishingLine = false;
        fishingBobber.OrNull()?.Destroy();
        JustPerformedAction = true;
        this.CallAfter(() => JustPerformedAction = false, Breath);
        Hero.rotationBeingChangedExternally = false;
        PlayWithTool(Animator.None);
        Hero.animator.Flush();
        this.CallAfter(() =>
        {
            // Beside a rope or a cart that has taken him along: its end gives him both back.
            if (Hero.IsCarried)
                return;
            Hero.HolsterWeapons(false);
            // The dead stay on the ground; whoever rises has his mount again.
            if (!Hero.IsDead)
                Hero.HideMount(false);
        }, 0);
    }

    public void SkillInterrupted()
    {
        if (!PerformingAction)
            return;
        ST.UIManager.CancelRadialProgress();
        OnSkillEnd();
    }
}
