using System.Numerics;

namespace Workshop;

/// <summary>
/// Makes a scene playable that is opened alone: puts just enough of the game around it, and the hero at its own place.
/// With Space he hops wherever he stands, with 1 to 9 he takes the weapon of another mastery, with R he rides the next mount.
/// </summary>
public sealed class TestGround : Component
{
    /// <summary>The hero drops out of the sky as at the start of the game.</summary>
    public bool withLanding = true;

    /// <summary>The id of the weapon that he holds; 0 is none.</summary>
    public int weapon;

    /// <summary>Another scene to be looked at, without the hero's own canvases.</summary>
    public string alsoOpens = "";

    /// <summary>A world to play in, with its quests.</summary>
    public string opensWorld = "";

    /// <summary>Quests up to this one are done.</summary>
    public int questsDone = 2;

    /// <summary>The hero has taken what is offered to him.</summary>
    public bool takesQuests;

    /// <summary>Menus show more with it.</summary>
    public int heroLevel = 1;

    /// <summary>For what comes with a season: 2027-06-20. Usually it is a day without an event, whatever the calendar says.</summary>
    public string day = "2027-03-01";

    /// <summary>Holds over every test ground's own.</summary>
    public static int? AskedLevel { get; set; }

    /// <summary>Stand before him, as strong as he.</summary>
    public static List<EnemyType> AskedEnemies { get; } = [];

    /// <summary>Make his fight harder.</summary>
    public static List<AffixController.AffixType> AskedAffixes { get; } = [];

    /// <summary>Sit in his clothes, perfect and at their best.</summary>
    public static List<JewelFamily> AskedJewels { get; } = [];

    /// <summary>The ids of what he wears.</summary>
    public List<int> clothes = [];

    /// <summary>Of his weapon.</summary>
    public ItemRank rank = ItemRank.Common;

    /// <summary>Ids of items that lie around him, each of a higher rank.</summary>
    public List<int> loot = [];

    /// <summary>The hero has so many times the usual health: one can look at a whole fight.</summary>
    public float toughness = 1;

    /// <summary>The share of his health that the hero starts with.</summary>
    public float health = 1;

    private HashSet<SceneObject> worldRoots = [];

    /// <summary>Of each world.</summary>
    private static readonly int[] firstQuests = [0, 38, 53, 67];

    /// <summary>Greatsword, sword and shield, double blades, bow, rifle, scythe, staff, orb, pistols.</summary>
    private static readonly int[] plainWeapons = [8, 77, 9, 6, 7, 102, 1, 2, 3];

    [NotAuthored] public PlayerController player = null!;

    protected override void Created()
    {
        if (!ST.GameServerManager.Alive())
            ZavikTimeManager.ServerTime = DateTime.Parse(day, System.Globalization.CultureInfo.InvariantCulture);
        if (!ST.GameplayManager.Alive())
        {
            MakeGame(Object);
            Object.Add<WorldManager>();
        }
        var world = ST.SaveManager.playerWorldData;
        world.climbUnlocked = world.ropeSlideUnlocked = world.swimUnlocked = true;
        for (int id = 0; id <= questsDone; id++)
            ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(id);
        ST.SaveManager.SetPlayerLastCheckpoint(Transform.Position);
        if (opensWorld.Length > 0 && opensWorld[^1] is >= '1' and <= '9' and var number)
            world.lastWorldIndex = ST.GameplayManager.activeWorldLevel = number - '0';
    }

    protected override void Started()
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
        ST.GameplayManager.playerLevelController.playerLevel = AskedLevel ?? heroLevel;
        player.SetUp();
        foreach (int piece in clothes)
            player.inventory.AddItemToInventory(piece, ItemRank.Common, 1, ItemRefinementQuality.Normal, alsoEquip: true);
        if (weapon != 0)
            player.inventory.AddItemToInventory(weapon, rank, 10, ItemRefinementQuality.Normal, alsoEquip: true);
        WearJewels();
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
        AskedAffixes.ForEach(ST.GameplayManager.affixController.StartAffix);
        for (int i = 0; i < loot.Count; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / loot.Count);
            var rank = (ItemRank)(i * (int)ItemRank.Eternal / Math.Max(1, loot.Count - 1));
            ST.GameplayManager.SpawnItem(loot[i], Transform.Position + new Vector3(sin, 0, cos) * 5.5f, rank, exactPos: true).cantBeLooted = true;
        }
    }

    /// <summary>Nothing harms the hero any more: for pictures of what would.</summary>
    public void Spare() => player.immunity.Set(this, true);

    private void WearJewels()
    {
        string[] clothes = ["AdventurerChest", "AdventurerHead", "AdventurerBoots", "AdventurerGloves", "AdventurerPants"];
        var jewels = ST.SaveManager.playerProgressData.jewelsData;
        foreach (var (family, piece) in AskedJewels.Zip(clothes))
        {
            player.inventory.AddItemToInventory(
                Data.Get<ItemDatabase.ItemDatabaseEntry>(piece)!.id, ItemRank.Eternal, 1, ItemRefinementQuality.Normal, alsoEquip: true);
            jewels.UnlockJewel(ItemRank.Eternal, family);
            var jewel = jewels.GetJewelProgress(ItemRank.Eternal, family)!;
            (jewel.level, jewel.star) = (JewelFeatureSettings.maxJewelLevel, JewelFeatureSettings.maxStar);
            jewels.EquipJewel(player.inventory.inventory[^1], new() { rank = ItemRank.Eternal, family = family });
        }
    }

    private async Task PlaceEnemies()
    {
        const float distance = 7, between = 2.5f;
        await ST.EnemyManager.LoadEnemyPrefabList(AskedEnemies);
        for (int i = 0; i < AskedEnemies.Count; i++)
            ST.EnemyManager.InstantiateEnemy(
                AskedEnemies[i],
                player.Transform.Position + player.Transform.Forward * distance + player.Transform.Right * (between * (i - (AskedEnemies.Count - 1) / 2f)),
                player.Transform.Rotation * Rotations.FromEuler(0, 180, 0), ST.WorldManager.world, ST.GameplayManager.playerLevelController.playerLevel);
    }

    protected override void Frame()
    {
        // No server is there to tell the time.
        if (!ST.GameServerManager.Alive())
            ZavikTimeManager.ServerTime = ZavikTimeManager.ServerTime.AddSeconds(Time.Step);
        for (int i = 0; i < plainWeapons.Length; i++)
            if (Keys.WasPressed((Key)((int)Key.Digit1 + i)))
                Hold(plainWeapons[i]);
        if (Keys.WasPressed(Key.R))
            RideNext();
        if (Keys.WasPressed(Key.T))
            LearnAllTalents();
        if (!Keys.WasPressed(Key.Space) || !player.isGrounded || player.currentState != player.Standing && player.currentState != player.Running)
            return;
        (player.activeJumpDirection, player.activeJumpHeight) = (player.rb.Velocity.Flat().Unit(), 1.5f);
        player.SwitchState(player.Jumping);
    }

    /// <summary>Puts the hero elsewhere, x z: for a tour of a world.</summary>
    public void StandAt(Vector2 place)
    {
        var above = new Vector3(place.X, 60, place.Y);
        bool isHit = Physics.RayCast(above, -Vector3.UnitY, out var top, 120, LayerMask.Of(Layer.Ground, Layer.Climbable), triggers: false);
        player.rb.Position = above.WithY((isHit ? top.Point.Y : Terrain.HeightAt(above)) + 0.1f);
    }

    /// <summary>Puts him so many steps before the place to which the quest's arrow leads.</summary>
    public void StandBeforeGoal(float steps)
    {
        if (ST.QuestManager.GetNextPlace(player.Transform.Position) is { } goal)
            player.rb.Position = goal + new Vector3(0, 0.3f, -steps);
    }

    /// <summary>Through a portal into another world.</summary>
    public void TravelTo(int world)
    {
        // What this ground has made stands for the managers; only the world goes.
        if (!Object.SurvivesSceneLoads)
            foreach (var root in Scene.Roots)
                root.SurvivesSceneLoads |= !worldRoots.Contains(root);
        worldRoots.Clear();
        player.Teleport(ST.QuestManager.GetQuestStartPosition(firstQuests[world - 1]), worldIndex: world);
    }

    /// <summary>Those of his weapon, as far as they go.</summary>
    public void LearnAllTalents()
    {
        var masteries = ST.MasteryManager;
        foreach (var talent in masteries.talentDatabase.Talents.Where(talent => talent.masteryType == masteries.activeMasteryCache))
            masteries.GetTalentPoints()[talent.id] = masteries.GetMaxLevelOfTalent(talent.id);
        masteries.ApplyPlayerTalents(false);
    }

    // For those who want to look: "call Start Hold 77; call Start UseTalent 186".

    /// <summary>Gives him an item and puts it on.</summary>
    public void Hold(int item) => player.inventory.AddItemToInventory(item, rank, 10, ItemRefinementQuality.Normal, alsoEquip: true);

    /// <summary>A talent of his weapon, with all its points.</summary>
    public void Learn(int talent)
    {
        if (player.talents.IsTalentExists(talent))
            return;
        ST.MasteryManager.GetTalentPoints()[talent] = ST.MasteryManager.GetMaxLevelOfTalent(talent);
        ST.MasteryManager.ApplyPlayerTalents(false);
    }

    /// <summary>What the talent does, now and for sure.</summary>
    public void UseTalent(int talent)
    {
        Learn(talent);
        foreach (var effect in MasteryManager.GetPlayerTalent(talent)!.GetEffects().OfType<HandlerEffect>())
        {
            var parameters = effect.GetTalentEffectParams();
            // Below 1 it is the share of a stat.
            if (parameters.chance > 1)
                parameters.chance = 100;
            TalentAbilities.FindHandler(effect.methodName)?.Invoke(player.talentAbilities, parameters);
        }
    }

    /// <summary>Puts on an eternal item, by its key: call Start Wear Lumie.</summary>
    public void Wear(string item) => player.inventory.AddItemToInventory(
        Data.Get<ItemDatabase.ItemDatabaseEntry>(item)!.id, ItemRank.Eternal, RelicSettings.maxRelicLevel, ItemRefinementQuality.Normal, alsoEquip: true);

    /// <summary>Over all that he wears.</summary>
    public void Disguise(string costume) => player.charTypeReferences!.charDresser.WearCostume(Enum.Parse<Costumes>(costume), false).Forget();

    /// <summary>The map shows the whole world.</summary>
    public void LiftFog() => ST.MapManager.fogOfWarSystem!.RevealAtWorld(player.Transform.Position, 10000, 1);

    /// <summary>Nothing but the world, without the arrow that leads through it.</summary>
    public void HideInterface()
    {
        ST.UIManager.HideAllMainCanvas(true);
        foreach (var arrow in Scene.FindAll<PointerArrowController>())
            arrow.Object.Active = false;
    }

    /// <summary>As the options' slider does, 0 to 3: call Start DrawAs 2.</summary>
    public void DrawAs(int quality)
    {
        SaveManager.options.quality = quality;
        UIManager.ApplyOptions();
    }

    /// <summary>After the last mount he goes on foot.</summary>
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

    /// <summary>The managers and controllers that fighting and moving need.</summary>
    public static GameplayManager MakeGame(SceneObject on)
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
        Templates.Get("HudCanvases")!.Instantiate();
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
