using System.Numerics;
using static Game.ProfessionSettings;

namespace Game;

// The hero gathers automatically while he stands next to a resource node. If he leaves, is hit or starts to climb, he stops without a reward.
public partial class ProfessionController
{
    private const string ProfessionSpeed = "ProfessionSpeed";
    private const int ToolLayer = 4;
    private const float RefusalCooldown = 6, ExplanationCooldown = 3, PauseSeconds = 0.3f;
    private const float HitVfxSeconds = 4;
    private const float TurnSpeed = 20;
    private const float ropeThrowSpeed = 5;
    private const int LinePoints = 11;

    /// <summary>Whether the hero is gathering.</summary>
    [NotAuthored] public bool PerformingAction;

    /// <summary>Whether the hero stopped gathering a moment ago. He can't start again until this is false.</summary>
    [NotAuthored] public bool JustPerformedAction;

    /// <summary>The node that the hero is gathering from, or gathered from last.</summary>
    [NotAuthored] public ProfessionInteractable? activeProfessionInteractable;

    /// <summary>How far the fishing line has been cast, from 0 (at the rod) to 1 (at the node).</summary>
    [NotAuthored] public float ropeProgress;

    [NotAuthored] public bool CanDrawFishingLine;
    [NotAuthored] public SceneObject? fishingBobber;
    private bool playerKnowHowToMessageOnCooldown;

    /// <summary>Node for which the game last showed why the hero can't gather. Reset when he moves next to a node.</summary>
    private ProfessionInteractable? lastRefusingNode;

    public bool canPerform =>
        !PerformingAction && !JustPerformedAction && Hero.CanOperate && !IsFighting
        && Hero.currentState != Hero.Climbing && !Hero.IsCarried && Hero.currentState != Hero.Jumping;

    /// <summary>Whether the hero is fighting. Practice dummies don't count: they never die, so he could never gather next to them.</summary>
    private static bool IsFighting =>
        Hero.IsAttacking()
        && !(Hero.targeter.activeTargets is { Count: > 0 } targets && targets.All(static target => target is Enemy { isTestDummy: true }));

    /// <summary>Not used by the game.</summary>
    public bool IsPerformingAction() => PerformingAction;

    /// <summary>Not used by the game.</summary>
    public bool IsJustPerformedAction() => JustPerformedAction;

    /// <summary>Not used by the game.</summary>
    public ProfessionInteractable? GetActiveProfessionInteractable() => activeProfessionInteractable;

    /// <summary>Starts gathering from the node next to the hero, or shows why he can't.</summary>
    public void OnPlayerTriggerStay(Collider other)
    {
        if (initialized && Hero.isJoystickMoving)
            lastRefusingNode = null;
        // Also ignore nodes while the hero is riding past. Otherwise each of them would stop him and make him dismount.
        if (!initialized || other.Object.Tag != ProfessionInteractable.Tag || !canPerform || Hero.isUsingMountAnimations && Hero.isJoystickMoving
            || other.Object.GetInParents<ProfessionInteractable>() is not { isReady: true, isUsed: false } node
            || !GetProfessionSaveData(node.Profession).IsEnabled)
            return;
        if (!PlayerKnowHowTo(node.Profession))
        {
            // A hero who is moving is only passing by and needs no explanation.
            if (!Hero.isJoystickMoving)
                Explain(node.Profession);
        }
        else if (GetRequiredLaborFor(node) > ProfessionData.laborPoints && !IsAskedFor(node.Profession))
        {
            if (!MayShowRefusal(node, laborNotificationOnCooldown))
                return;
            LaborNotification(ST.Text("not_enough_labor"), force: true);
            StartLaborNotificationCooldown(RefusalCooldown);
        }
        else
            PerformSkillAction(node.nodeType, node);
    }

    /// <summary>
    /// Returns whether an active quest needs a profession. The hero can then gather without enough labor points, which could take an hour to regenerate.
    /// </summary>
    private static bool IsAskedFor(ProfessionType profession) => ST.QuestManager.IsAskedFor(
        task => task.type == QuestObjectiveType.PerformProfessionAction && task.professionType == profession
            || task.type == QuestObjectiveType.HaveCurrency && GetProfessionRelatedCurrencies(profession).Contains(task.targetCurrencyType));

    /// <summary>
    /// Returns whether to show why the hero can't gather from a node. The first time it is always shown. Later the cooldown must be over, and the hero must
    /// have moved or tried another node in the meantime.
    /// </summary>
    private bool MayShowRefusal(ProfessionInteractable node, bool isOnCooldown)
    {
        if (node.hasRefused && (isOnCooldown || lastRefusingNode == node))
            return false;
        lastRefusingNode = node;
        return node.hasRefused = true;
    }

    private void Explain(ProfessionType profession)
    {
        if (playerKnowHowToMessageOnCooldown)
            return;
        playerKnowHowToMessageOnCooldown = true;
        this.CallAfter(() => playerKnowHowToMessageOnCooldown = false, ExplanationCooldown);
        string text = ST.Text(GetProfessionDefinition(profession).youDontKnowMessageKey);
        ST.FloatingTextManager.ShowFloatingText(
            Hero.Transform.Position, text, FloatingText.DurationFor(text, atLeast: 2.75f), 7.75f, color: Color.White, type: FloatingTextType.Notification,
            snapTo: Hero.Transform);
    }

    public static uint GetRequiredLaborFor(ProfessionInteractable node) => LaborFor(GetExperienceForNodeRank(GetNodeRankFor(node.nodeType)));

    private static uint LaborFor(int experience) => (uint)Math.Max(0, experience * SkillGainToLaborCostRatio);

    public void PerformSkillAction(ResourceNodeType nodeType, ProfessionInteractable node)
    {
        var required = GetRequiredRankFor(nodeType);
        if (GetProfessionRankFor(node.Profession) >= required)
            OnSkillStart(GetSkillDuration(node.Profession), node.Profession, node);
        else if (MayShowRefusal(node, skillNotificationOnCooldown))
        {
            SkillNotification(GetNotEnoughSkillMessageFor(node.Profession, required), force: true);
            StartSkillNotificationCooldown(RefusalCooldown);
        }
    }

    public void OnSkillStart(float skillDuration, ProfessionType profession, ProfessionInteractable node)
    {
        if (PerformingAction)
            return;
        activeProfessionInteractable = node;
        Hero.OnProfessionHit += OnProfessionAnimationHit;
        PerformingAction = Hero.rotationBeingChangedExternally = true;
        if (Hero.isUsingMountAnimations)
        {
            Hero.HideMount(true);
            // The tool only moves his arms and trunk. His legs would still sit on the mount.
            Hero.animator.PlayAnim("Idle", isForced: true);
        }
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

    /// <summary>Shows the effects of one stroke of the tool. Called by the animation.</summary>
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

    private static void ShowHit(ProfessionPrefabData.ProfessionDefinition definition, Vector3 position)
    {
        if (Templates.Get(definition.animationHitVfx.Key) is { } effect)
            ST.GameplayManager.ShowVfx(effect, position, Quaternion.Identity, HitVfxSeconds);
    }

    private async Task CastLine(Vector3 tip, Vector3 target)
    {
        if (Hero.charTypeReferences.GetProfessionToolComponent<LineRenderer>(ProfessionType.Fishing) is { } line)
            line.SetPoints(tip, tip);
        CanDrawFishingLine = true;
        ropeProgress = 0;
        var bobber = await ST.ContentManager.InstantiatePrefab("FishingBobber", target);
        // The hero may have stopped fishing or cast the line again while the bobber was loading.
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
        // The line forms a high arc while it flies, and sags once it has reached the water.
        float progress = Math.Clamp(ropeProgress, 0, 1);
        var from = tool.Position;
        var to = Vector3.Lerp(from, node.Transform.Position, progress);
        var middle = (from + to) / 2 + Vector3.UnitY * (3.5f - 5.25f * progress);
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

    /// <summary>Turns the hero toward the node, around the vertical axis only.</summary>
    private void HandlePlayerRotationOverride()
    {
        if (!PerformingAction || activeProfessionInteractable is not { } node || !node.Alive() || Hero.isUsingMountAnimations)
            return;
        var direction = (node.Transform.Position - Hero.Transform.Position).Flat();
        if (direction.LengthSquared() > 0.0001f)
            Hero.rb.Rotation = Quaternion.Slerp(Hero.rb.Rotation, Rotations.Look(direction), Math.Clamp(Time.Step * TurnSpeed, 0, 1));
    }

    /// <summary>Uses up the node and rewards the hero. If the node has disappeared in the meantime, he gets nothing.</summary>
    private void Complete(ProfessionInteractable node)
    {
        if (!node.Alive())
        {
            OnSkillEnd();
            return;
        }
        node.Used();
        OnResourceNodeCollected.Raise(node.spawnPoint);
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
        OnProfessionSkillComplete.Raise(profession);
    }

    public void GainSkill(ProfessionType profession, int experience)
    {
        var data = GetProfessionSaveData(profession);
        ConsumeLaborPoints(LaborFor(experience));
        RewardCharacterExperience(experience * SkillGainToCharXpPercentRatio);
        if (data.Rank > ProfessionRank.Paragon)
            return;
        int gainedSkill = 2 * (int)(GetProfessionDefinition(profession).skillGainMultiplier * experience);
        data.Experience += gainedSkill;
        OnProfessionSkillGain.Raise(profession);
        SkillNotification(ST.Text("profession_gained_skill", gainedSkill, GetProfessionName(profession)), force: true);
        while (data.Rank < ProfessionRank.Legendary && GetExperienceRequiredForRank(data.Rank) is var required && data.Experience >= required)
        {
            data.Experience -= required;
            data.Rank++;
            Celebrate(profession, data.Rank);
        }
    }

    private void Celebrate(ProfessionType profession, ProfessionRank rank)
    {
        string name = GetProfessionName(profession), message = ST.Text("profession_rank_up", GetProfessionRankName(rank), name);
        SkillNotification(message, force: true);
        OnProfessionRankUp.Raise(profession);
        ST.GameplayManager.CalculatePlayerPower();
        ST.UIManager.ShowLevelUp(isMastery: true, $"{ST.Text("profession")} {ST.Text("level_up")}", $"{name} / {GetProfessionRankName(rank)}",
            [new() { resultIcon = GetProfessionDefinition(profession).coloredIcon, resultLine1 = name, resultLine2 = message }]);
        Templates.Get("TemporaryLevelUp")?.Instantiate(Hero.Transform.Position).Destroy(2);
        ST.AudioManager.PlaySound("PlayerLevelUp");
    }

    /// <param name="skillGainToCharXpPercentRatio">Experience as a percentage of what the hero needs for his next level.</param>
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

    /// <summary>Stops gathering, whether or not the hero has finished.</summary>
    public void OnSkillEnd()
    {
        if (!PerformingAction)
            return;
        Hero.OnProfessionHit -= OnProfessionAnimationHit;
        Hero.charTypeReferences.DisableAllProfessionTools();
        PerformingAction = CanDrawFishingLine = false;
        fishingBobber.OrNull()?.Destroy();
        JustPerformedAction = true;
        this.CallAfter(() => JustPerformedAction = false, PauseSeconds);
        Hero.rotationBeingChangedExternally = false;
        PlayWithTool(Animator.None);
        Hero.animator.Flush();
        this.CallAfter(() =>
        {
            // If the hero has just grabbed a rope or boarded a cart, he gets his weapons back at the end of the ride.
            if (!Hero.IsCarried)
                Hero.HolsterWeapons(false);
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
