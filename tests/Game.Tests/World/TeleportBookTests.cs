using System.Numerics;

namespace Game.Tests;

/// <summary>Tests the Book of Places with real clicks.</summary>
public class TeleportBookTests
{
    private readonly PlayerController hero = ArmedHero.Create();
    private readonly List<string> events = [];

    public TeleportBookTests()
    {
        var hub = ST.GameplayManager;
        hub.activeWorldLevel = 1;
        hub.gameMode = GameMode.OpenWorld;
        hub.OnTeleportBookMark += () => events.Add("mark");
        hub.OnTeleportBookTeleport += () => events.Add("teleport");
        ST.TutorialManager.MarkAsCompleteTutorial("TutorialTeleportBookMenu");
        hero.SwitchState(hero.Standing);
    }

    private static OrderedDictionary<int, TeleportData> Entries => ST.SaveManager.playerProgressData.teleportBookEntries;

    private static TeleportBookUI Open()
    {
        ST.UIManager.OpenTeleportBook();
        TestInput.WaitUntil(() => ST.UIManager.activeTeleportBook.Alive());
        TestInput.Wait(1);
        return ST.UIManager.activeTeleportBook!;
    }

    private static void AddEntry(int id, string name, Vector3 position) => Entries[id] = new() { Id = id, Name = name, Position = position, WorldId = 1 };

    [Fact]
    public void Book_can_be_used_while_the_game_is_stopped()
    {
        AddEntry(0, "Home", new(5, 0, 5));
        Time.Stopped.Set(this, true);
        var book = Open();
        float height = book.mainPanel.AnchoredPosition.Y;
        TestInput.Click("editButton");
        TestInput.Click("TeleportSlot/editPanel/renameButton");
        TestInput.Wait(0.4);
        Assert.NotEqual(height, book.mainPanel.AnchoredPosition.Y);
        TestInput.Click("revertButton");
        TestInput.Wait(0.5);
        Assert.Equal(height, book.mainPanel.AnchoredPosition.Y, 0.01f);
        TestInput.Click("closeButton");
        TestInput.Wait(0.5);
        Assert.False(book.Alive());
    }

    [Fact]
    public void Hero_can_mark_a_place_and_teleport_to_another()
    {
        AddEntry(0, "Home", new(5, 0, 5));
        hero.Transform.Position = new(30, 0, 0);
        Open();
        TestInput.Click("markButton");
        TestInput.Wait(2.5);
        Assert.Equal(new(30, 0, 0), Entries[1].Position);
        Assert.False(ST.UIManager.activeTeleportBook.Alive());

        Open();
        TestInput.Click("TeleportSlot/mainPanel/teleportButton");
        TestInput.Wait(2.4);
        Assert.Equal(5, hero.Transform.Position.X, 1);
        Assert.Equal(["mark", "teleport"], events);
        Assert.False(hero.teleporting);
    }

    [Fact]
    public void Hero_teleports_together_with_his_mount()
    {
        AddEntry(0, "Home", new(5, 0, 5));
        ST.SaveManager.playerProgressData.mountData.UnlockMount(MountType.Goat, 1, ItemRank.Epic);
        hero.MountUp(MountType.Goat).Forget();
        TestInput.WaitUntil(() => hero.activeMountInstance.Alive());
        var mount = hero.activeMountInstance!.Transform;
        Open();
        TestInput.Click("TeleportSlot/mainPanel/teleportButton");
        TestInput.Wait(1.7);
        Assert.True(mount.LocalPosition.Y > 1);
        Assert.Equal(0, hero.bodyTransform.LocalPosition.Y, 2);
        TestInput.Wait(0.7);
        Assert.Equal(5, hero.Transform.Position.X, 1);
        Assert.Equal(Vector3.Zero, mount.LocalPosition);
    }

    [Fact]
    public void Hero_teleports_even_after_a_double_click()
    {
        AddEntry(0, "Home", new(5, 0, 5));
        Open();
        var button = TestInput.PointOn(TestInput.Find("TeleportSlot/mainPanel/teleportButton"));
        // In slow frames, a whole click can be in one frame.
        TestInput.Press(button);
        TestInput.Release(button);
        TestInput.Wait(0.15);
        TestInput.Click(button);
        TestInput.Wait(2.4);
        Assert.Equal(["teleport"], events);
    }

    [Fact]
    public void Cooldown_continues_when_the_menu_opens_again()
    {
        var first = AddMenuButton();
        TestInput.WaitUntil(() => first.teleportBookButton.Interactable);
        first.OnTeleport();
        TestInput.Wait(9);
        Assert.Equal(6 / 15f, AddMenuButton().teleportBookCooldownImage.FillAmount, 1);

        static TeleportBookButton AddMenuButton() => Templates.Get("MenuTeleportBook")!.Instantiate(ST.UIManager.MainCanvasRect).Get<TeleportBookButton>()!;
    }

    [Theory]
    [InlineData("click")]
    [InlineData("hit")]
    [InlineData("move")]
    public void Interrupted_cast_neither_marks_a_place_nor_teleports(string interruption)
    {
        Open();
        TestInput.Click("markButton");
        TestInput.Wait(1);
        if (interruption == "click")
            TestInput.Click(new Vector2(200, 900));
        else if (interruption == "hit")
            hero.TakeDamage(5);
        else
            hero.OnMove.Raise();
        TestInput.Wait(2);
        Assert.Empty(Entries);
        Assert.Empty(events);
        Assert.False(ST.UIManager.activeTeleportBook.Alive());
        Assert.Equal(
            interruption == "hit", Scene.FindAll<NotificationFeedMessageController>().Any(row => row.tmp.Text == ST.Text("teleport_book_interrupted")));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Hero_stands_normally_after_marking_a_place(bool isInterrupted)
    {
        hero.Give("IronScythe");
        Open();
        TestInput.Click("markButton");
        TestInput.Wait(1);
        // The player can interrupt the hero by moving him.
        Assert.True(ST.UIManager.joyStick!.background.IsReachable);
        Assert.Equal("PlayerTeleporting", hero.animator.animatorComponent!.CurrentState().Name);
        if (isInterrupted)
            TestInput.Click(new Vector2(200, 900));
        TestInput.Wait(2);
        Assert.Equal("Idle", hero.animator.animatorComponent.CurrentState().Name);
        Assert.Equal("Scythe_Idle", hero.animator.animatorComponent.CurrentState(1).Name);
    }

    [Fact]
    public void Places_next_to_a_wall_or_in_a_full_book_cannot_be_marked()
    {
        var wall = SceneObject.Create("Wall");
        wall.Layer = Layer.Obstacle;
        wall.Transform.Position = new(1.5f, 1, 0);
        wall.Add<BoxCollider>();
        GameLoop.Step(0.02);
        Assert.False(TeleportBookUI.ValidateMarkPosition(hero.Transform));
        wall.DestroyNow();
        Assert.True(TeleportBookUI.ValidateMarkPosition(hero.Transform));
        Assert.Equal(0, TeleportBookUI.GetEmptyIndex());
        AddEntry(0, "A", default);
        AddEntry(1, "B", default);
        Assert.Equal(-1, TeleportBookUI.GetEmptyIndex());
        Assert.Equal((2, 5000), (TeleportBookUI.OwnedSlots, TeleportBookUI.SlotPrice));
        Open().OnUnlockSlot();
        Assert.Equal((3, 6000, 2), (TeleportBookUI.OwnedSlots, TeleportBookUI.SlotPrice, TeleportBookUI.GetEmptyIndex()));
    }

    [Fact]
    public void Changes_only_apply_after_they_have_been_saved()
    {
        AddEntry(0, "Home", new(1, 0, 0));
        AddEntry(1, "Mine", new(2, 0, 0));
        AddEntry(20, "On another page", new(3, 0, 0));
        var book = Open();
        float height = book.mainPanel.AnchoredPosition.Y;
        TestInput.Click("editButton");
        book.teleportSlotUis[0].OnDelete();
        TestInput.Click("revertButton");
        Assert.Equal("Home", Entries[0].Name);

        TestInput.Click("editButton");
        Drag(book.teleportSlotUis[0], book.teleportSlotUis[1]);
        Assert.Equal("Home", Entries[0].Name);
        TestInput.Click("saveButton");
        Assert.Equal(("Mine", "Home"), (Entries[0].Name, Entries[1].Name));
        Assert.Equal(2, Entries[0].Position.X);

        TestInput.Click("editButton");
        TestInput.Click("TeleportSlot/editPanel/renameButton");
        TestInput.Type("<b>Cave");
        TestInput.Wait(0.4);
        book.teleportSlotUis[1].OnDelete();
        TestInput.Click("saveButton");
        Assert.Equal(["<b>Cave", "On another page"], Entries.Values.Select(static entry => entry.Name));

        // Click a second time while the page is still moving up to make space for the keyboard.
        TestInput.Click("editButton");
        TestInput.Click("TeleportSlot/editPanel/renameButton");
        TestInput.Wait(0.08);
        TestInput.Click("TeleportSlot/editPanel/renameButton");
        TestInput.Click("revertButton");
        TestInput.Wait(0.5);
        Assert.Equal(height, book.mainPanel.AnchoredPosition.Y, 0.01f);
    }

    private static void Drag(TeleportSlotUI from, TeleportSlotUI to)
    {
        TestInput.Drag(from.rectTransform.ToScreen(new(-380, 0)), to.rectTransform.ToScreen(new(-380, 0)));
        TestInput.Wait(0.1);
    }

    [Fact]
    public void Special_offers_are_advertised_after_return_to_first_world()
    {
        foreach (var root in Scene.Roots)
            root.SurvivesSceneLoads = true;
        ST.GameplayManager.activeWorldLevel = 2;
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(25);
        hero.Teleport(new(9, 0.2f, -10), worldIndex: 1);
        TestInput.WaitUntil(static () => Scene.FindAll<QVNpc>().Exists(static npc => npc.npcTalkWhenClose == ST.Text("special_offer")));
    }
}
