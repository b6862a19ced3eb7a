using Newtonsoft.Json;

namespace Game.Tests;

/// <summary>Tests the character editor with simulated clicks.</summary>
public class CustomizationTests
{
    private readonly CustomizationUiController editor;
    private readonly Outfit outfit;

    public CustomizationTests()
    {
        TestGame.StartWithHero();
        ST.UIManager.HideAllMainCanvas(true);
        outfit = ST.SaveManager.playerAccountData.outfitData;
        Log.Clear();
        Assert.True(Scene.AddNow("Customization"));
        TestInput.Wait(1.2);
        editor = Scene.FindAll<CustomizationUiController>().Single();
    }

    private void Click(string name) => Click(TestInput.Find(name));

    private void Click(SceneObject target)
    {
        TestInput.WaitUntil(() => editor.cg.Interactable);
        TestInput.Click(target);
    }

    private string Worn(CharDresser.DressType type) =>
        editor.dummyChar.charDresser.activeDressings.TryGetValue(type, out var dressing) ? dressing.prefabs[0].Key : "";

    [Fact]
    public void Choices_are_saved_and_shown_immediately()
    {
        Click(editor.skinColorSelector.options!.Child(5).Object);
        Click(editor.bodyTypeSelector.nextButton.Object);
        Assert.Equal((5, BodyType.Female), (outfit.skinColorIndex, outfit.bodyType));
        Click("FaceTab");
        Click(editor.blushColorSelector.nextButton.Object);
        Click("HairTab");
        Assert.False(editor.hairSubCategoryTabButtons[CustomizationHairSubcategory.Beard].Object.Active);
        var tile = editor.hairGroupSelectorContainer.Child(4).Object;
        TestInput.ScrollTo(tile);
        Click(tile);
        Click(editor.hairGroupColorSelector.previousButton.Object);
        Assert.Equal((1, 2, 11), (outfit.blushColorIndex, outfit.hairId, outfit.hairColorIndex));
        TestInput.Wait(0.3);
        Assert.Equal(("CharBodyFemale", "Hair2"), (Worn(CharDresser.DressType.Body), Worn(CharDresser.DressType.Hair)));
        Check.NoErrors();
    }

    [Fact]
    public void Randomizing_keeps_the_body_type_and_its_result_can_be_saved()
    {
        outfit.eyeColorIndex = outfit.skinColorIndex = -1;
        Click("RandomizeButton");
        TestInput.WaitUntil(() => editor.randomizeButton.Interactable);
        Assert.Equal(BodyType.Male, outfit.bodyType);
        Assert.True(outfit.eyeColorIndex >= 0 && outfit.skinColorIndex >= 0);
        Assert.Equal(outfit.skinColorIndex, editor.skinColorSelector.currentIndex);

        string text = ST.SaveManager.GetCombinedPlayerSaveDataJson();
        var loaded = JsonConvert.DeserializeObject<SaveManager.CombinedPlayerSaveData>(text, SaveManager.jsonSettings)!.playerAccountData.outfitData;
        Assert.Equal(JsonConvert.SerializeObject(outfit), JsonConvert.SerializeObject(loaded));
    }

    [Fact]
    public void Armor_and_helmet_can_be_hidden_and_shown_again()
    {
        var hero = ST.GameplayManager.player;
        foreach (string piece in new[] { "DragonHead", "DragonChest" })
            hero.Give(piece);
        editor.UpdateDummyCharacter(disableDummyWhileOperation: false);
        TestInput.Wait(0.5);
        Assert.Equal(("DragonHead", "DragonChest"), (Worn(CharDresser.DressType.Head), Worn(CharDresser.DressType.Chest)));
        Click("HideHelmet");
        Assert.Equal(("", "DragonChest", false), (Worn(CharDresser.DressType.Head), Worn(CharDresser.DressType.Chest), SaveManager.options.helmetOn));
        Click("HideArmour");
        Assert.Equal("", Worn(CharDresser.DressType.Chest));
        // Showing the helmet also shows the armor, because a helmet alone would look odd.
        Click("HideHelmet");
        TestInput.Wait(0.2);
        Assert.Equal(("DragonHead", "DragonChest", false), (Worn(CharDresser.DressType.Head), Worn(CharDresser.DressType.Chest), editor.hideArmour.IsOn));
        Click(editor.underwearColorSelector.nextButton.Object);
        TestInput.Wait(0.2);
        Assert.Equal("", Worn(CharDresser.DressType.Chest));
    }

    [Fact]
    public void Armor_is_hidden_when_the_player_chooses_the_underwear_color()
    {
        ST.GameplayManager.player.Give("DragonChest");
        outfit.costume = Costumes.Panda;
        editor.showCostume.IsOn = true;
        TestInput.Wait(0.5);
        Click("HideArmour");
        editor.showCostume.IsOn = false;
        TestInput.Wait(0.5);
        Assert.Equal(("DragonChest", false), (Worn(CharDresser.DressType.Chest), editor.hideArmour.IsOn));
        Click(editor.underwearColorSelector.nextButton.Object);
        TestInput.Wait(0.2);
        Assert.Equal("", Worn(CharDresser.DressType.Chest));
    }

    [Fact]
    public void Saved_color_that_does_not_exist_can_be_changed()
    {
        outfit.skinColorIndex = 99;
        editor.SetUpBodyGroup();
        Click(editor.skinColorSelector.previousButton.Object);
        Assert.Equal(6, outfit.skinColorIndex);
    }

    [Fact]
    public void Enter_key_confirms_the_character()
    {
        // Alt+Enter switches to full screen and must not confirm, even if both keys are released within the same frame.
        DeviceInput.KeyDown(Key.Alt);
        DeviceInput.KeyDown(Key.Enter);
        DeviceInput.KeyUp(Key.Enter);
        DeviceInput.KeyUp(Key.Alt);
        TestInput.Wait(0.5);
        Assert.False(editor.confirmPopUp.Object.Active);
        WindowSettings.FullScreen = false;
        TestInput.Tap(Key.Enter);
        TestInput.Wait(0.5);
        Assert.True(editor.confirmPopUp.Interactable);
        TestInput.Tap(Key.Enter);
        TestInput.Wait(0.1);
        Assert.False(editor.confirmPopUp.Interactable);
    }

    [Fact]
    public void Dragging_rotates_the_hero()
    {
        float before = editor.dummyChar.Transform.EulerAngles.Y;
        TestInput.Drag(new(500, 1200), new(300, 1200));
        TestInput.Wait(1);
        Assert.True(MathF.Abs(Maths.AngleBetween(before, editor.dummyChar.Transform.EulerAngles.Y)) > 20);
    }
}
