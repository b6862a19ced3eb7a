using Newtonsoft.Json;

namespace Game.Tests;

/// <summary>The shaping of the hero, by real touches.</summary>
public class CustomizationTests
{
    private readonly CustomizationUiController editor;
    private readonly Outfit outfit;

    public CustomizationTests()
    {
        Playing.StartFight();
        ST.UIManager.loading.Object.Active = false;
        ST.UIManager.HideAllMainCanvas(true);
        outfit = ST.SaveManager.playerAccountData.outfitData;
        Log.Clear();
        Assert.True(Scene.AddNow("Customization"));
        TestInput.Wait(1.2);
        editor = Scene.FindAll<CustomizationUiController>().Single();
    }

    private void Touch(string name) => Touch(TestInput.Find(name));

    private void Touch(SceneObject target)
    {
        TestInput.WaitUntil(() => editor.cg.Interactable);
        TestInput.Click(target);
    }

    private string Worn(CharDresser.DressType type) =>
        editor.dummyChar.charDresser.activeDressings.TryGetValue(type, out var worn) ? worn.prefabs[0].Key : "";

    [Fact]
    public void Every_choice_is_kept_and_seen_at_once()
    {
        Touch(editor.skinColorSelector.options!.Child(5).Object);
        Touch(editor.bodyTypeSelector.nextButton.Object);
        Assert.Equal((5, BodyType.Female), (outfit.skinColorIndex, outfit.bodyType));
        Touch("FaceTab");
        Touch(editor.blushColorSelector.nextButton.Object);
        Touch("HairTab");
        Assert.False(editor.hairSubCategoryTabButtons[CustomizationHairSubcategory.Beard].Object.Active);
        var tile = editor.hairGroupSelectorContainer.Child(4).Object;
        TestInput.ScrollTo(tile);
        Touch(tile);
        Touch(editor.hairGroupColorSelector.previousButton.Object);
        Assert.Equal((1, 2, 11), (outfit.blushColorIndex, outfit.hairId, outfit.hairColorIndex));
        TestInput.Wait(0.3);
        Assert.Equal(("CharBodyFemale", "Hair2"), (Worn(CharDresser.DressType.Body), Worn(CharDresser.DressType.Hair)));
        Check.NoErrors();
    }

    [Fact]
    public void Chance_decides_all_but_the_body_and_the_save_tells_it_again()
    {
        outfit.eyeColorIndex = outfit.skinColorIndex = -1;
        Touch("RandomizeButton");
        TestInput.WaitUntil(() => editor.randomizeButton.Interactable);
        Assert.Equal(BodyType.Male, outfit.bodyType);
        Assert.True(outfit.eyeColorIndex >= 0 && outfit.skinColorIndex >= 0);
        Assert.Equal(outfit.skinColorIndex, editor.skinColorSelector.currentIndex);

        string text = ST.SaveManager.GetCombinedPlayerSaveDataJson();
        var loaded = JsonConvert.DeserializeObject<SaveManager.CombinedPlayerSaveData>(text, SaveManager.jsonSettings)!.playerAccountData.outfitData;
        Assert.Equal(JsonConvert.SerializeObject(outfit), JsonConvert.SerializeObject(loaded));
    }

    [Fact]
    public void Armour_and_helmet_are_taken_off_and_come_back()
    {
        var hero = ST.GameplayManager.player;
        foreach (string piece in new[] { "DragonHead", "DragonChest" })
            hero.Give(piece);
        editor.UpdateDummyCharacter(false);
        TestInput.Wait(0.5);
        Assert.Equal(("DragonHead", "DragonChest"), (Worn(CharDresser.DressType.Head), Worn(CharDresser.DressType.Chest)));
        Touch("HideHelmet");
        Assert.Equal(("", "DragonChest", false), (Worn(CharDresser.DressType.Head), Worn(CharDresser.DressType.Chest), SaveManager.options.helmetOn));
        Touch("HideArmour");
        Assert.Equal("", Worn(CharDresser.DressType.Chest));
        // A helmet alone is no sight: the armour comes with it.
        Touch("HideHelmet");
        TestInput.Wait(0.2);
        Assert.Equal(("DragonHead", "DragonChest", false), (Worn(CharDresser.DressType.Head), Worn(CharDresser.DressType.Chest), editor.hideArmour.IsOn));
        Touch(editor.underwearColorSelector.nextButton.Object);
        TestInput.Wait(0.2);
        Assert.Equal("", Worn(CharDresser.DressType.Chest));
    }

    [Fact]
    public void The_clothes_below_are_seen_when_their_colour_is_chosen()
    {
        ST.GameplayManager.player.Give("DragonChest");
        outfit.costume = Costumes.Panda;
        editor.showCostume.IsOn = true;
        TestInput.Wait(0.5);
        Touch("HideArmour");
        editor.showCostume.IsOn = false;
        TestInput.Wait(0.5);
        Assert.Equal(("DragonChest", false), (Worn(CharDresser.DressType.Chest), editor.hideArmour.IsOn));
        Touch(editor.underwearColorSelector.nextButton.Object);
        TestInput.Wait(0.2);
        Assert.Equal("", Worn(CharDresser.DressType.Chest));
    }

    [Fact]
    public void A_stored_colour_that_there_is_not_can_be_changed()
    {
        outfit.skinColorIndex = 99;
        editor.SetUpBodyGroup();
        Touch(editor.skinColorSelector.previousButton.Object);
        Assert.Equal(6, outfit.skinColorIndex);
    }

    [Fact]
    public void Enter_says_that_he_is_done()
    {
        // With Alt it belongs to the window, also when both are let go within one picture.
        DeviceInput.KeyDown(Key.Alt);
        DeviceInput.KeyDown(Key.Enter);
        DeviceInput.KeyUp(Key.Enter);
        DeviceInput.KeyUp(Key.Alt);
        TestInput.Wait(0.5);
        Assert.False(editor.confirmPopUp.Object.Active);
        Engine.Window.FullScreen = false;
        TestInput.Tap(Key.Enter);
        TestInput.Wait(0.5);
        Assert.True(editor.confirmPopUp.Interactable);
        TestInput.Tap(Key.Enter);
        TestInput.Wait(0.1);
        Assert.False(editor.confirmPopUp.Interactable);
    }

    [Fact]
    public void A_finger_spins_the_hero()
    {
        float before = editor.dummyChar.Transform.EulerAngles.Y;
        TestInput.Drag(new(500, 1200), new(300, 1200));
        TestInput.Wait(1);
        Assert.True(MathF.Abs(Maths.AngleBetween(before, editor.dummyChar.Transform.EulerAngles.Y)) > 20);
    }
}
