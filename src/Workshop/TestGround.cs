using System.Numerics;

namespace Workshop;

/// <summary>
/// Makes a single scene playable. Creates the managers and the interface, and places the hero at the position of this object.
/// Keys: Space to jump, 1 to 9 for the weapon of another mastery, R for the next mount, T for all talents of the weapon.
/// </summary>
public sealed class TestGround : Component
{
    /// <summary>Whether the hero lands from the sky, as at the start of the game.</summary>
    public bool withLanding = true;

    /// <summary>ID of the hero's weapon, or 0 for none.</summary>
    public int weapon;

    /// <summary>Key of a scene to open in addition. The game's interface is then hidden. Empty for none.</summary>
    public string alsoOpens = "";

    /// <summary>Key of the world to play in, with its quests. Empty to play in the test scene only.</summary>
    public string opensWorld = "";

    /// <summary>ID of the last completed quest. All quests before it are completed as well.</summary>
    public int questsDone = 2;

    /// <summary>Whether the hero has already accepted all available quests.</summary>
    public bool takesQuests;

    /// <summary>Level of the hero. Higher levels unlock more menus.</summary>
    public int heroLevel = 1;

    /// <summary>Server date of the test. On the default date there is no seasonal event. On "2027-06-20", for example, there is one.</summary>
    public string day = "2027-03-01";

    /// <summary>Hero level from the command line, which replaces <see cref="heroLevel"/>. Null if none was given.</summary>
    public static int? ChosenLevel { get; set; }

    /// <summary>Enemies to place in front of the hero. They have his level.</summary>
    public static List<EnemyType> ChosenEnemies { get; } = [];

    /// <summary>Affixes that are active during the test.</summary>
    public static List<AffixController.AffixType> ChosenAffixes { get; } = [];

    /// <summary>Jewels in the hero's equipment. They have the highest rank, level and star.</summary>
    public static List<JewelFamily> ChosenJewels { get; } = [];

    /// <summary>IDs of the clothes that the hero wears.</summary>
    public List<int> clothes = [];

    /// <summary>Rank of the hero's weapon.</summary>
    public ItemRank rank = ItemRank.Common;

    /// <summary>IDs of items on the ground around the hero. Each has a higher rank than the one before.</summary>
    public List<int> loot = [];

    /// <summary>Factor for the hero's maximum health, so that he can survive a whole fight.</summary>
    public float toughness = 1;

    /// <summary>Health of the hero at the start, as a share (0 to 1) of the maximum.</summary>
    public float health = 1;

    private HashSet<SceneObject> worldRoots = [];

    /// <summary>ID of the first quest in each world.</summary>
    private static readonly int[] firstQuests = [0, 38, 53, 67];

    /// <summary>IDs of the weapons for keys 1 to 9: greatsword, sword and shield, double blades, bow, rifle, scythe, staff, orb, pistols.</summary>
    private static readonly int[] plainWeapons = [8, 77, 9, 6, 7, 102, 1, 2, 3];

    [NotAuthored] public PlayerController player = null!;

    protected override void Created()
    {
        if (!ST.GameServerManager.Alive())
            ZavikTimeManager.ServerTime = DateTime.Parse(day, System.Globalization.CultureInfo.InvariantCulture);
        if (!ST.GameplayManager.Alive())
        {
            CreateGame(Object);
            Object.Add<WorldManager>();
        }
        var world = ST.SaveManager.playerWorldData;
        // Quest 24 leads the hero to the gear for climbing and ropes, and quest 26 to the gear for swimming.
        world.climbUnlocked = world.ropeSlideUnlocked = questsDone >= 24;
        world.swimUnlocked = questsDone >= 26;
        for (int id = 0; id <= questsDone; id++)
            ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(id);
        ST.SaveManager.SetPlayerLastCheckpoint(Transform.Position);
        if (opensWorld.Length > 0 && opensWorld[^1] is >= '1' and <= '9' and var number)
            world.lastWorldIndex = ST.GameplayManager.activeWorldLevel = number - '0';
    }

    protected override void FirstFrame()
    {
        ST.WorldManager.world ??= SceneObject.Create("World").Transform;
        if (opensWorld.Length > 0)
        {
            var before = Scene.Roots.ToHashSet();
            Scene.AddNow(opensWorld);
            worldRoots = [.. Scene.Roots.Where(root => !before.Contains(root))];
        }
        ST.EnemyManager.LoadEnemyPrefabList(
            [.. Scene.FindAll<Spawner>(includeInactive: true).SelectMany(spawner => spawner.spawnerList).Select(entry => entry.enemyType).Distinct()]).Forget();
        ST.GameplayManager.gameState = GameState.InGame;
        ST.UIManager.loading.Object.Active = false;
        ST.UIManager.MainMenuView?.startButtonClicked = true;
        ST.UIManager.UIPlayMode();
        player = ST.ContentManager.InstantiatePrefabNonAsync("Player", Transform.Position, Transform.Rotation)!.Get<PlayerController>()!;
        ST.GameplayManager.player = player;
        ST.GameplayManager.playerLevelController.playerLevel = ChosenLevel ?? heroLevel;
        player.SetUp();
        foreach (int piece in clothes)
            player.inventory.AddItemToInventory(piece, ItemRank.Common, 1, ItemRefinementQuality.Normal, alsoEquip: true);
        if (weapon != 0)
            player.inventory.AddItemToInventory(weapon, rank, 10, ItemRefinementQuality.Normal, alsoEquip: true);
        EquipJewels();
        player.stats.SetStat(Stat.MaxHp, player.stats.GetActualStatCapped(Stat.MaxHp) * toughness);
        player.stats.SetStat(Stat.CurrentHp, player.stats.GetActualStatCapped(Stat.MaxHp) * health);
        ST.CameraManager.BindAllCameras(player.Transform);
        ST.GameplayManager.ForceUpdateGraph();
        if (alsoOpens.Length > 0)
        {
            ST.UIManager.HideAllMainCanvas(true);
            player.rb.IsKinematic = true;
            Scene.AddNow(alsoOpens);
        }
        if (opensWorld.Length > 0)
        {
            ST.QuestManager.Started();
            if (takesQuests)
                ST.QuestManager.availableQuestsForTaking.ToList().ForEach(quest => ST.QuestManager.StartQuestById(quest.id));
        }
        if (withLanding)
            player.Run(player.HeroicLanding());
        PlaceEnemies().Forget();
        ChosenAffixes.ForEach(ST.GameplayManager.affixController.StartAffix);
        for (int i = 0; i < loot.Count; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / loot.Count);
            var rank = (ItemRank)(i * (int)ItemRank.Eternal / Math.Max(1, loot.Count - 1));
            ST.GameplayManager.SpawnItem(loot[i], Transform.Position + new Vector3(sin, 0, cos) * 5.5f, rank, exactPos: true).cantBeLooted = true;
        }
    }

    /// <summary>Makes the hero immune, for example to take pictures of dangerous attacks.</summary>
    public void MakeImmune() => player.immunity.Set(this, true);

    private void EquipJewels()
    {
        string[] clothes = ["AdventurerChest", "AdventurerHead", "AdventurerBoots", "AdventurerGloves", "AdventurerPants"];
        var jewels = ST.SaveManager.playerProgressData.jewelsData;
        foreach (var (family, piece) in ChosenJewels.Zip(clothes))
        {
            player.inventory.AddItemToInventory(
                Data.Get<ItemDatabase.ItemDatabaseEntry>(piece)!.id, ItemRank.Eternal, 1, ItemRefinementQuality.Normal, alsoEquip: true);
            jewels.UnlockJewel(ItemRank.Eternal, family);
            var jewel = jewels.GetJewelProgress(ItemRank.Eternal, family)!;
            jewel.level = JewelFeatureSettings.maxJewelLevel;
            jewel.star = JewelFeatureSettings.maxStar;
            jewels.EquipJewel(player.inventory.inventory[^1], new() { rank = ItemRank.Eternal, family = family });
        }
    }

    private async Task PlaceEnemies()
    {
        const float distance = 7, spacing = 2.5f;
        await ST.EnemyManager.LoadEnemyPrefabList(ChosenEnemies);
        for (int i = 0; i < ChosenEnemies.Count; i++)
            ST.EnemyManager.InstantiateEnemy(
                ChosenEnemies[i],
                player.Transform.Position + player.Transform.Forward * distance + player.Transform.Right * (spacing * (i - (ChosenEnemies.Count - 1) / 2f)),
                player.Transform.Rotation * Rotations.FromEuler(0, 180, 0), ST.WorldManager.world, ST.GameplayManager.playerLevelController.playerLevel);
    }

    protected override void Frame()
    {
        // Without a server, the time has to advance here.
        if (!ST.GameServerManager.Alive())
            ZavikTimeManager.ServerTime = ZavikTimeManager.ServerTime.AddSeconds(Time.Step);
        for (int i = 0; i < plainWeapons.Length; i++)
            if (Keys.WasPressed((Key)((int)Key.Digit1 + i)))
                Equip(plainWeapons[i]);
        if (Keys.WasPressed(Key.R))
            RideNext();
        if (Keys.WasPressed(Key.T))
            LearnAllTalents();
        if (!Keys.WasPressed(Key.Space) || !player.isGrounded || player.currentState != player.Standing && player.currentState != player.Running)
            return;
        player.activeJumpDirection = player.rb.Velocity.Flat().Unit();
        player.activeJumpHeight = 1.5f;
        player.SwitchState(player.Jumping);
    }

    /// <summary>Moves the hero to a position (x, z) in the world.</summary>
    public void StandAt(Vector2 position)
    {
        var above = new Vector3(position.X, 60, position.Y);
        bool isHit = Physics.RayCast(above, -Vector3.UnitY, out var top, 120, LayerMask.Of(Layer.Ground, Layer.Climbable), triggers: false);
        player.rb.Position = above.WithY((isHit ? top.Point.Y : Terrain.HeightAt(above)) + 0.1f);
    }

    /// <summary>Moves the hero in front of the target of the quest arrow.</summary>
    public void StandBeforeGoal(float distance)
    {
        if (ST.QuestManager.GetNextPosition(player.Transform.Position) is { } goal)
            player.rb.Position = goal + new Vector3(0, 0.3f, -distance);
    }

    /// <summary>Teleports the hero to another world.</summary>
    public void TravelTo(int world)
    {
        // This object has created the game's managers. Keep everything except the world.
        if (!Object.SurvivesSceneLoads)
            foreach (var root in Scene.Roots)
                root.SurvivesSceneLoads |= !worldRoots.Contains(root);
        worldRoots.Clear();
        player.Teleport(ST.QuestManager.GetQuestStartPosition(firstQuests[world - 1]), worldIndex: world);
    }

    /// <summary>Gives the hero all talents of his weapon at their highest level.</summary>
    public void LearnAllTalents()
    {
        var masteries = ST.MasteryManager;
        foreach (var talent in masteries.talentDatabase.Talents.Where(talent => talent.masteryType == masteries.activeMasteryCache))
            masteries.GetTalentPoints()[talent.id] = masteries.GetMaxLevelOfTalent(talent.id);
        masteries.ApplyPlayerTalents(validateFirst: false);
    }

    // The following methods are called from the command line: --play "call Start Equip 77; call Start UseTalent 186".

    /// <summary>Gives the hero an item and equips it.</summary>
    public void Equip(int item) => player.inventory.AddItemToInventory(item, rank, 10, ItemRefinementQuality.Normal, alsoEquip: true);

    /// <summary>Sets the amount of every currency, to try prices.</summary>
    public void SetCurrencies(int amount)
    {
        foreach (var currency in Enum.GetValues<CurrencyType>().Except([CurrencyType.None]))
            ST.CurrencyManager.SetAmount(currency, amount, triggerEvent: true);
    }

    /// <summary>Gives the hero a talent of his weapon at its highest level.</summary>
    public void Learn(int talent)
    {
        if (player.talents.IsTalentExists(talent))
            return;
        ST.MasteryManager.GetTalentPoints()[talent] = ST.MasteryManager.GetMaxLevelOfTalent(talent);
        ST.MasteryManager.ApplyPlayerTalents(validateFirst: false);
    }

    /// <summary>Triggers the effects of a talent immediately, without leaving it to chance.</summary>
    public void UseTalent(int talent)
    {
        Learn(talent);
        foreach (var effect in MasteryManager.GetPlayerTalent(talent)!.GetEffects().OfType<HandlerEffect>())
        {
            var parameters = effect.GetTalentEffectParams();
            // Set the chance to 100%. Some effects store a share of a stat in this field instead, which is at most 1 and must not change.
            if (parameters.chance > 1)
                parameters.chance = 100;
            TalentAbilities.FindHandler(effect.methodName)?.Invoke(player.talentAbilities, parameters);
        }
    }

    /// <summary>Equips an item of the rank Eternal by its key: <c>call Start EquipEternal Lumie</c>.</summary>
    public void EquipEternal(string item) => player.inventory.AddItemToInventory(
        Data.Get<ItemDatabase.ItemDatabaseEntry>(item)!.id, ItemRank.Eternal, RelicSettings.maxRelicLevel, ItemRefinementQuality.Normal, alsoEquip: true);

    /// <summary>Puts a costume on the hero.</summary>
    public void WearCostume(string costume) =>
        player.charTypeReferences!.charDresser.WearCostume(Enum.Parse<Costumes>(costume), wearLastEquipmentSet: false).Forget();

    /// <summary>Reveals the whole map.</summary>
    public void RevealMap() => ST.MapManager.fogOfWarSystem!.RevealAtWorld(player.Transform.Position, 10000, 1);

    /// <summary>Hides the interface and the quest arrow.</summary>
    public void HideInterface()
    {
        ST.UIManager.HideAllMainCanvas(true);
        foreach (var arrow in Scene.FindAll<PointerArrowController>())
            arrow.Object.Active = false;
    }

    /// <summary>Sets the graphics quality, from 0 to 3: <c>call Start SetQuality 2</c>.</summary>
    public void SetQuality(int quality)
    {
        SaveManager.options.quality = quality;
        UIManager.ApplyOptions();
    }

    /// <summary>Switches to the next mount, or dismounts after the last one.</summary>
    private static void RideNext()
    {
        var record = ST.SaveManager.playerProgressData.mountData;
        var next = record.lastMountType + 1 ?? 0;
        if (!Enum.IsDefined(next))
        {
            ST.GameplayManager.playerMountController.Dismount();
            return;
        }
        record.UnlockMount(next, 1, ItemRank.Eternal);
        ST.GameplayManager.playerMountController.MountUp(next);
    }

    /// <summary>Creates the managers and controllers that are needed to play.</summary>
    public static GameplayManager CreateGame(SceneObject on)
    {
        on.Add<SaveManager>();
        on.Add<AnimationManager>();
        on.Add<ContentDatabase>();
        on.Add<AudioManager>();
        on.Add<CurrencyManager>();
        on.Add<ConfigManager>();
        on.Add<MapManager>().fogOfWarSystem = on.Add<FogOfWarSystem>();
        on.Add<QuestManager>();
        on.Add<MasteryManager>();
        on.Add<EnemyManager>();
        on.Add<ProjectileManager>();
        on.Add<FloatingTextManager>();
        on.Add<ZavikAdsManager>();
        // The same name as in the game, so that "call UIManager …" works with --play.
        Templates.Get("HudCanvases")!.Instantiate().Name = "UIManager";
        Templates.Get("TutorialOverlay")!.Instantiate();
        Templates.Get("CameraRig")!.Instantiate();
        var hub = on.Add<GameplayManager>();
        hub.hpVignette = Templates.Get("HpVignette")!.Instantiate().GetInChildren<Image>();
        hub.playerLevelController = on.Add<PlayerLevelController>();
        hub.hapticController = on.Add<HapticController>();
        hub.professionController = on.Add<ProfessionController>();
        hub.playerMountController = on.Add<PlayerMountController>();
        hub.buildingsController = on.Add<BuildingsController>();
        hub.guildController = on.Add<GuildController>();
        hub.prestigeController = on.Add<PrestigeController>();
        hub.extraShopController = on.Add<ExtraShopController>();
        hub.seasonalEventsController = on.Add<SeasonalEventsController>();
        hub.jewelsController = on.Add<JewelsController>();
        hub.eternalRiftController = on.Add<EternalRiftController>();
        hub.labyrinthController = on.Add<LabyrinthController>();
        hub.bossTowerController = on.Add<BossTowerController>();
        hub.provingGroundsController = on.Add<ProvingGroundsController>();
        hub.auraTrackerController = on.Add<AuraTracker>();
        hub.pathOfAscensionController = on.Add<PathOfAscensionController>();
        hub.cooldownController = on.Add<CooldownController>();
        hub.afkController = on.Add<AfkController>();
        hub.pointerController = on.Add<PointerController>();
        hub.regionController = on.Add<RegionController>();
        hub.globalCallController = on.Add<GlobalCallController>();
        hub.affixController = on.Add<AffixController>();
        hub.collectionRecorder = on.Add<CollectionRecorder>();
        return hub;
    }
}
