using System.Numerics;

namespace Game.Tests;

/// <summary>Tests the window of the Path of Ascension with clicks.</summary>
public class SkillTreeScreenTests
{
    private readonly PlayerController hero = ArmedHero.Create();
    private readonly PlayerSkillTreeData data = ST.SaveManager.playerProgressData.playerSkillTreeData;

    private string Points => string.Join(' ', data.GetActivePreset().levelsByIndex.Select(p => $"{p.Key}:{p.Value}"));

    private SkillTreeView Open(long gems)
    {
        data.presets.Clear();
        data.presets[0] = new() { name = "One" };
        data.activePresetId = 0;
        data.SetSoulGems(gems);
        ST.UIManager.OpenBigSkillTreePanel();
        TestInput.Wait(1.5);
        return ST.UIManager.OverlayCanvasRect.GetInChildren<SkillTreeView>()!;
    }

    private static void ClickNode(SkillTreeView screen, int node)
    {
        screen.SnapToNode(node);
        TestInput.Wait(0.6);
        TestInput.Click(screen.nodesContainer.GetAllInChildren<NodeView>().First(v => v.NodeIndex == node).Object);
        TestInput.Wait(0.6);
    }

    private static void Confirm() => TestInput.Click(OnlineGame.TopPopUp!.buttons[1].Object);

    [Fact]
    public void Full_node_unlocks_the_next_and_points_can_be_removed()
    {
        var screen = Open(1600);
        ClickNode(screen, 1);
        Assert.True(screen._tooltip.closedText.Object.Active);
        screen._tooltip.Hide();
        TestInput.Wait(0.3);
        ClickNode(screen, 0);
        Assert.False(screen._tooltip.closedText.Object.Active);
        for (int i = 0; i < 6; i++)
        {
            TestInput.Click("UpButton");
            TestInput.Wait(0.3);
        }
        // The yellow node cost 1500 gems. Then the window selected its first child, which took the last 100.
        Assert.Equal(("0:5 1:1", 1), (Points, screen._tooltip.NodeIndex));
        Assert.False(screen._tooltip.upDownInput.upButton!.Object.Active);

        TestInput.Click("DownButton");
        TestInput.Wait(0.3);
        Assert.Equal("0:5", Points);
        screen.TryRemovePoint(0);
        Assert.Equal("0:4", Points);
    }

    [Fact]
    public void Gems_gained_while_a_tooltip_is_open_can_be_spent_immediately()
    {
        var screen = Open(0);
        ClickNode(screen, 0);
        Assert.Null(TestInput.PositionOf("UpButton"));
        ST.CurrencyManager.AddAmount(CurrencyType.SoulGem, 100);
        TestInput.Wait(0.1);
        TestInput.Click("UpButton");
        Assert.Equal("0:1", Points);
    }

    [Fact]
    public void Fast_mode_has_no_effect_while_its_toggle_is_hidden()
    {
        var screen = Open(1600);
        Preferences.SetInt(SkillTreeView.FastModePrefsKey, 1);
        ClickNode(screen, 0);
        Assert.Equal(("", true), (Points, screen._tooltip.IsVisible));
        screen._tooltip.Hide();
        TestInput.Wait(0.3);
        data.SetSoulGems(SkillTreeView.FastModeThreshold);
        ClickNode(screen, 0);
        Assert.Equal(("0:5", false), (Points, screen._tooltip.IsVisible));
    }

    [Theory]
    [InlineData(0.4f)]
    [InlineData(1.5f)]
    public void Node_tooltips_at_the_edges_of_the_tree_stay_on_screen(float zoom)
    {
        var screen = Open(0);
        screen.panZoom.SetZoomImmediate(zoom);
        var nodes = ContentDatabase.SkillTreeImmutableData.activeSkillTreeAsset.nodes;
        foreach (var last in new[]
        {
            nodes.MinBy(n => n.position.Y), nodes.MaxBy(n => n.position.Y), nodes.MinBy(n => n.position.X), nodes.MaxBy(n => n.position.X)
        })
        {
            ClickNode(screen, nodes.IndexOf(last!));
            Rect tooltip = screen._tooltip.panel.ScreenArea, visible = screen.panZoom.Viewport.ScreenArea;
            Vector2 overflow = Vector2.Max(visible.Min - tooltip.Min, tooltip.Max - visible.Max);
            Assert.True(MathF.Max(overflow.X, overflow.Y) < 1, $"{tooltip} {visible}");
            screen._tooltip.Hide();
            TestInput.Wait(0.3);
        }
    }

    [Fact]
    public void Expanding_the_tree_shows_the_nodes_in_the_new_space()
    {
        var screen = Open(0);
        int before = CountNodes();
        TestInput.Click("ExpandModeButton");
        TestInput.Wait(0.1);
        Assert.True(CountNodes() > before);

        int CountNodes() => screen.nodesContainer.Children.Count(static node => node.Object.Active);
    }

    [Fact]
    public void Removing_many_points_requires_a_confirmation()
    {
        var screen = Open(100_000);
        data.GetActivePreset().levelsByIndex = new([new(0, 5), new(1, 5), new(2, 2)]);
        screen.ReloadFromActivePreset();
        screen.TryRemovePoint(0);
        Assert.Equal("0:5 1:5 2:2", Points);
        TestInput.Wait(0.8);
        Confirm();
        TestInput.Wait(0.5);
        Assert.Equal("0:4", Points);
    }

    [Fact]
    public void Perk_becomes_active_with_the_last_point_that_it_needs()
    {
        var perks = ST.GameplayManager.pathOfAscensionController;
        var screen = Open(1_000_000);
        TestInput.Click(screen.specialitiesTabButton.GetButton().Object);
        for (int node = 0; !perks.IsPerkActive(SkillTreeNodeType.Red, 1); node++)
        {
            for (int i = 0; i < 5; i++)
                screen.TryAddPoint(node);
            TestInput.Wait(0.1);
        }
        Assert.Equal(
            perks.GetAbilityTextForSpecialityLevelAndColor(SkillTreeNodeType.Red, 1),
            screen.specialityLineContainer.GetInChildren<SpecialityLineController>()!.text.Text);
    }

    [Fact]
    public void Tree_stays_in_place_while_the_player_uses_the_shop_in_front_of_it()
    {
        var screen = Open(0);
        var (tree, middle) = (screen.panZoom, screen.panZoom.Viewport.ToScreen(screen.panZoom.Viewport.Area.Center));
        float zoom = tree.Zoom;
        TestInput.Wheel(middle, 1);
        TestInput.Wait(0.1);
        Assert.True(tree.Zoom > zoom);
        var before = (tree.Zoom, tree.Content.AnchoredPosition);
        TestInput.Click(screen.detailedModeShopButton.Object);
        TestInput.Wait(2);
        TestInput.Wheel(middle, -1);
        TestInput.Drag(middle, middle + new Vector2(0, 200));
        Assert.Equal(before, (tree.Zoom, tree.Content.AnchoredPosition));
    }

    [Fact]
    public void Tree_follows_several_quick_drags_from_the_same_place()
    {
        var tree = Open(0).panZoom;
        tree.SetZoomImmediate(tree.MaxZoom);
        var middle = tree.Viewport.ToScreen(tree.Viewport.Area.Center);
        for (int i = 0; i < 3; i++)
        {
            var before = tree.Content.AnchoredPosition;
            TestInput.Drag(middle, middle + new Vector2(60, 40));
            Assert.True(Vector2.Distance(before, tree.Content.AnchoredPosition) > 50);
        }
    }

    [Fact]
    public void Tree_can_be_dragged_immediately_after_a_click_on_a_node()
    {
        var screen = Open(0);
        screen.SnapToNode(0);
        TestInput.Wait(0.6);
        var node = TestInput.PointOn(screen.nodesContainer.GetAllInChildren<NodeView>().First(view => view.NodeIndex == 0).Object);
        TestInput.Click(node);
        TestInput.Wait(0.2);
        var before = screen.panZoom.Content.AnchoredPosition;
        TestInput.Drag(node, node + new Vector2(60, 40));
        Assert.True(Vector2.Distance(before, screen.panZoom.Content.AnchoredPosition) > 50);
    }

    [Fact]
    public void Presets_can_be_created_exported_and_deleted()
    {
        var screen = Open(5000);
        foreach (int id in new[] { 1, 2, 3, 3 })
        {
            TestInput.Click("NewButton");
            TestInput.Wait(0.3);
            Assert.Equal(id, data.activePresetId);
        }
        TestInput.Click("ExportButton");
        Assert.Equal(data.GetActivePreset().ExportPreset(), Device.Clipboard);
        ST.SaveManager.playerProgressData.loadouts[0] = new() { selectedPoaPresetIndex = 3 };
        TestInput.Click("DeleteButton");
        TestInput.Wait(0.8);
        Confirm();
        TestInput.Wait(0.6);
        Assert.Equal((0, 3, -1), (data.activePresetId, data.presets.Count, ST.SaveManager.playerProgressData.loadouts[0].selectedPoaPresetIndex));
        Assert.Equal(3, screen.presetDropdown!.Options.Count);

        TestInput.Click("CloseButton");
        TestInput.Wait(0.5);
        Assert.False(ST.UIManager.PlayerDisabledByUiExternal || screen.Alive());
        Assert.True(hero.Alive());
    }
}
