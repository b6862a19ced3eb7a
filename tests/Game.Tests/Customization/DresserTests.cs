using DressType = Game.CharDresser.DressType;

namespace Game.Tests;

public class DresserTests
{
    private static readonly DressType[] suit =
        [DressType.Head, DressType.Shoulder, DressType.Chest, DressType.Gloves, DressType.Pants, DressType.Boots, DressType.Back];

    private readonly CharDresser dresser;

    public DresserTests()
    {
        TestGame.StartWithHero();
        dresser = Templates.Get("CharBody")!.Instantiate().Get<CharDresser>()!;
        Log.Clear();
    }

    private string Worn(DressType type) =>
        dresser.activeDressings.TryGetValue(type, out var dressing)
            ? string.Join('+', dressing.instances.Select(part => part.instance.Get<SkinnedRenderer>()!.Model))
            : "";

    private void Wear(Outfit outfit, bool ignoreCostume = false)
    {
        var done = dresser.WearOutfit(outfit, ignoreCostume);
        GameLoop.StepUntil(() => done.IsCompleted);
        Assert.Null(done.Exception);
        TestInput.Wait(0.1);
        Assert.False(dresser.IsBusy());
    }

    private static OrderedDictionary<EquipmentSlot, QVInventory.QVItemData?> Equipped(string set) => new(suit.Select(type =>
    {
        var slot = CharDresser.DressTypeToSlot(type);
        var item = set.Length == 0
            ? null
            : ContentDatabase.CreateItemData(Data.Get<ItemDatabase.ItemDatabaseEntry>(set + slot)!.id, ItemRank.Common, 1, ItemRefinementQuality.Normal);
        return KeyValuePair.Create(slot, item);
    }));

    [Fact]
    public void Outfit_is_shown_with_its_colors()
    {
        Wear(new() { hairId = 5, beardId = 3, skinColorIndex = 6, hairColorIndex = 8 });
        Assert.Equal(("CharBody", "Hair5", "Beard3", ""), (Worn(DressType.Body), Worn(DressType.Hair), Worn(DressType.Beard), Worn(DressType.Moustache)));
        var colors = ContentDatabase.GetDresserDatabase(BodyType.Male).colorOptions;
        var hair = dresser.activeDressings[DressType.Hair].instances[0].instance.Get<SkinnedRenderer>()!;
        Assert.Same(colors[ColorOptionType.Hair][8], hair.GetMaterial(0));
        Assert.NotSame(colors[ColorOptionType.Hair][8], hair.GetMaterial(1));
        Assert.Same(colors[ColorOptionType.Skin][6], dresser.GetBodyRenderer()!.GetMaterial(1));
    }

    [Fact]
    public void Parts_that_do_not_exist_for_a_body_type_are_ignored()
    {
        Wear(new() { hairId = 2, beardId = 1 });
        Wear(new() { hairId = 99, beardId = -1, skinColorIndex = 99 });
        Assert.Equal(("Hair2", ""), (Worn(DressType.Hair), Worn(DressType.Beard)));
        Wear(new() { bodyType = BodyType.Female, hairId = -1, beardId = 3, moustaceId = 3 });
        Assert.Equal(("CharBodyFemale", "", "", ""), (Worn(DressType.Body), Worn(DressType.Hair), Worn(DressType.Beard), Worn(DressType.Moustache)));
        Check.NoErrors();
    }

    [Fact]
    public void Equipment_is_put_on_after_the_outfit_and_only_the_last_set_is_shown()
    {
        var outfit = dresser.WearOutfit(new(), ignoreCostume: false);
        dresser.WearEquipmentSet(Equipped("Dragon"));
        dresser.WearEquipmentSet(Equipped("Centurion"));
        TestInput.Wait(0.3);
        Assert.True(outfit.IsCompletedSuccessfully);
        Assert.All(suit, type => Assert.StartsWith("Centurion", Worn(type)));
        Assert.Equal(7 + 2, dresser.GetAllInChildren<SkinnedRenderer>().Count);
        dresser.WearEquipmentSet(Equipped(""));
        TestInput.Wait(0.1);
        Assert.All(suit, type => Assert.Empty(Worn(type)));
    }

    [Fact]
    public void Character_hidden_while_being_dressed_reappears_in_armor()
    {
        dresser.WearOutfit(new(), ignoreCostume: false).Forget();
        dresser.WearEquipmentSet(Equipped("Dragon"));
        GameLoop.Step(1 / 60.0);
        Assert.True(dresser.wearingOutfit);
        dresser.Object.Active = false;
        TestInput.Wait(0.3);
        dresser.Object.Active = true;
        TestInput.Wait(0.1);
        Assert.All(suit, type => Assert.StartsWith("Dragon", Worn(type)));
        Assert.All(dresser.GetAllInChildren<SkinnedRenderer>(), part => Assert.NotNull(part.Skeleton));
    }

    [Fact]
    public void Costume_hides_armor_until_it_is_taken_off()
    {
        Wear(new());
        dresser.WearEquipmentSet(Equipped("Adventurer"));
        TestInput.Wait(0.1);
        dresser.WearCostume(Costumes.Panda, wearLastEquipmentSet: false).Forget();
        dresser.WearLastEquipmentSet();
        TestInput.Wait(0.1);
        Assert.Equal("CostumePanda", Worn(DressType.Costume));
        Assert.All(suit, type => Assert.Empty(Worn(type)));
        dresser.WearCostume(Costumes.None, wearLastEquipmentSet: true).Forget();
        TestInput.Wait(0.1);
        Assert.Equal(("", "AdventurerChest"), (Worn(DressType.Costume), Worn(DressType.Chest)));
    }

    [Fact]
    public void Unknown_costume_does_not_hide_armor()
    {
        Wear(new() { costume = (Costumes)99 });
        dresser.WearEquipmentSet(Equipped("Adventurer"));
        TestInput.Wait(0.1);
        Assert.Equal("AdventurerChest", Worn(DressType.Chest));
    }

    [Fact]
    public void Character_destroyed_while_dressing_leaves_no_clothes_behind()
    {
        dresser.WearOutfit(new() { beardId = 3, costume = Costumes.Angel }, ignoreCostume: false).Forget();
        GameLoop.Step(1 / 60.0);
        dresser.Object.Destroy();
        TestInput.Wait(0.2);
        Assert.Empty(Scene.FindAll<SkinnedRenderer>());
    }

    [Fact]
    public void Costume_replaces_equipment_that_is_still_loading()
    {
        var database = ContentDatabase.GetDresserDatabase(BodyType.Male);
        dresser.WearOutfit(new() { hairId = 1 }, ignoreCostume: false).Forget();
        TestInput.Wait(0.2);
        dresser.WearEquipmentSet(Equipped("Dragon"));
        GameLoop.Step(1 / 60.0);
        dresser.WearCostume(Costumes.Angel, wearLastEquipmentSet: false).Forget();
        TestInput.Wait(0.2);
        Assert.All(suit, type => Assert.Empty(Worn(type)));
        Assert.Equal(3, dresser.GetAllInChildren<SkinnedRenderer>().Count);
        Assert.False(dresser.IsBusy());
        Assert.Equal(database.costumes[Costumes.Angel].prefabs, dresser.activeDressings[DressType.Costume].prefabs);
    }

    [Fact]
    public void Hair_is_flat_under_a_helmet_and_normal_without_it()
    {
        Wear(new());
        SkinnedRenderer Hair() => dresser.activeDressings[DressType.Hair].instances[0].instance.Get<SkinnedRenderer>()!;
        dresser.WearEquipmentSet(Equipped("Centurion"));
        TestInput.Wait(0.1);
        Assert.Equal(100, ShapeOf(Hair(), "UnderHelmet"));
        var (skeleton, helmetShape) = (Hair().Skeleton!, Hair().Data!.Shapes.First(shape => shape.Name == "UnderHelmet"));
        Wear(new() { hairId = 4 });
        Assert.Equal((0, 100), (skeleton.GetShape(helmetShape), ShapeOf(Hair(), "UnderHelmet")));
        dresser.WearEquipmentSet(Equipped(""));
        TestInput.Wait(0.1);
        Assert.Equal(0, ShapeOf(Hair(), "UnderHelmet"));
    }

    [Fact]
    public void Body_type_sets_its_shape_and_resets_that_of_the_previous_one()
    {
        Wear(new() { bodyType = BodyType.Female });
        Assert.Equal((100, 100), (ShapeOf(dresser.GetBodyRenderer()!, "Figure"), ShapeOf(dresser.GetBodyRenderer()!, "FigureSlim")));
        var femaleShape = Models.Get("CharBodyFemale")!.Shapes.First(s => s.Name == "FigureSlim");
        Wear(new());
        Assert.Equal((100, 0), (ShapeOf(dresser.GetBodyRenderer()!, "Figure"), dresser.GetBodyRenderer()!.Skeleton!.GetShape(femaleShape)));
    }

    [Fact]
    public void Only_one_gathering_tool_is_visible()
    {
        var body = dresser.Get<CharTypeReferences>()!;
        body.EnableProfessionTool(ProfessionType.Mining);
        body.EnableProfessionTool(ProfessionType.Fishing);
        Assert.Equal(["FishingRod"], dresser.professionTools.Values.SelectMany(tool => tool.toolParts).Where(part => part.Active).Select(part => part.Name));
        Assert.False(body.GetProfessionToolComponent<LineRenderer>(ProfessionType.Fishing)!.Enabled);
    }

    private static float ShapeOf(SkinnedRenderer renderer, string name) =>
        renderer.Skeleton!.GetShape(renderer.Data!.Shapes.First(shape => shape.Name == name));
}
