using System.Globalization;
using System.Numerics;
using System.Reflection;

namespace Engine.Tests;

public sealed class ShopKeeper : Component
{
    public int Opened;

    public void OpenShop() => Opened++;
}

public class UiTests
{
    private readonly RectTransform canvas;

    public UiTests()
    {
        GameLoop.Reset();
        Log.Clear();
        Templates.Reload();
        Authoring.Register(typeof(ShopKeeper).Assembly);
        canvas = MakeCanvas(CanvasOrder.Main);
    }

    private static RectTransform MakeCanvas(CanvasOrder order)
    {
        var created = SceneObject.Create("Canvas", null, typeof(RectTransform));
        created.Add<Canvas>().Order = order;
        return (RectTransform)created.Transform;
    }

    private static SceneObject Make(string xml, Transform parent)
    {
        Templates.Reload();
        Templates.Add("page.xml", xml);
        var created = Templates.Get("page")!.Instantiate(parent);
        GameLoop.Step(0);
        Assert.DoesNotContain(Log.Entries, e => e.Level == LogLevel.Error);
        return created;
    }

    [Fact]
    public void Font_sizes_in_tags_shrink_with_their_text()
    {
        var text = Make("""<Label size="200 60" fontSize="40" wrap="false" shrinkTo="10" text="The best&lt;size=40&gt; of all prizes&lt;/size&gt;"/>""", canvas).Get<Label>()!;

        var layout = text.Arranged();
        Assert.InRange(layout.Size.X, 150, 200);
        Assert.Single(layout.Glyphs.Select(glyph => glyph.Size).Distinct());
    }

    [Fact]
    public void Clickable_button_lights_up_under_the_mouse()
    {
        var button = Make("""<Button size="400 100" style="Blue" text="Buy"/>""", canvas).Get<Button>()!;
        var middle = TestInput.PointOn(button.Object);

        TestInput.Move(middle);
        TestInput.Wait(0.5);
        Assert.Equal((button, 1f), (MouseLight.Over, button.Light));

        button.Interactable = false;
        TestInput.Wait(0.5);
        Assert.Equal((null, 0f), (MouseLight.Over, button.Light));

        // The button doesn't stay lit after a tap with a finger.
        button.Interactable = true;
        DeviceInput.Press(middle, 1);
        TestInput.Step();
        DeviceInput.Lift(1);
        TestInput.Wait(0.5);
        Assert.Equal((null, 0f), (MouseLight.Over, button.Light));
    }

    [Fact]
    public void Button_ignores_drags_and_cannot_be_clicked_while_disabled_or_covered()
    {
        var page = Make("""
            <Image anchor="Fill">
              <ShopKeeper/>
              <Rect name="Group" size="600 400">
                <CanvasGroup/>
                <Button name="Shop" size="400 100" style="Blue" text="Shop" click="OpenShop"/>
              </Rect>
            </Image>
            """, canvas);
        var keeper = page.Get<ShopKeeper>()!;
        var shop = page.FindDeep("Shop")!;
        var order = new List<string>();
        shop.Get<Button>()!.Click.Add(() => order.Add($"code after {keeper.Opened}"));
        var middle = new Vector2(540, 960);

        TestInput.Click("Group/Shop");
        Assert.Equal((1, "code after 1"), (keeper.Opened, order.Single()));

        TestInput.Press(middle);
        TestInput.Step();
        TestInput.Release(middle + new Vector2(12, 0));
        TestInput.Step();
        Assert.Equal(1, keeper.Opened);

        // Pressing and releasing within one frame also counts as a click.
        TestInput.Press(middle);
        TestInput.Release(middle + new Vector2(5, 5));
        TestInput.Step();
        Assert.Equal(2, keeper.Opened);

        var group = page.Find("Group")!.Get<CanvasGroup>()!;
        group.Interactable = false;
        TestInput.Click(middle);
        Assert.Equal(2, keeper.Opened);
        group.Interactable = true;

        // A disabled button raises Refused, so that the game can explain how to unlock it.
        var button = shop.Get<Button>()!;
        int refused = 0;
        button.Refused.Add(() => refused++);
        button.Interactable = false;
        TestInput.Click(middle);
        button.Press();
        Assert.Equal((2, 1), (keeper.Opened, refused));
        // Refused isn't raised if the click itself has disabled the button.
        button.Interactable = true;
        button.Click.Add(() => button.Interactable = false);
        TestInput.Click(middle);
        button.Interactable = true;
        Assert.Equal((3, 1), (keeper.Opened, refused));

        var blocker = MakeCanvas(CanvasOrder.Overlay).Object;
        blocker.Add<TouchArea>();
        var hole = blocker.Add<TouchHole>();
        TestInput.Click(middle);
        Assert.Equal(3, keeper.Opened);
        Assert.Contains("covered by Canvas", Assert.Throws<InvalidOperationException>(() => TestInput.Click("Shop")).Message);

        hole.Center = middle;
        hole.Radius = 50;
        TestInput.Click("Shop");
        Assert.Equal(4, keeper.Opened);

        // An element scaled to zero must not receive clicks.
        var shrunk = Make("<TouchArea name=\"Shrunk\" anchor=\"Fill\"/>", canvas);
        shrunk.Transform.LocalScale = default;
        button.Interactable = true;
        TestInput.Click("Shop");
        Assert.Equal(5, keeper.Opened);
    }

    [Fact]
    public void Double_click_neither_hits_what_it_has_uncovered_nor_closes_what_it_has_opened()
    {
        var page = Make("""
            <Rect size="600 600">
              <Button name="Below" size="400 100" style="Blue"/>
              <Button name="Above" size="400 100" style="Blue"/>
              <DropDown name="Language" options="English, Test" size="300 80" at="0 200"><TouchArea/></DropDown>
            </Rect>
            """, canvas);
        int clicks = 0;
        SceneObject below = page.Find("Below")!, above = page.Find("Above")!, language = page.Find("Language")!;
        below.Get<Button>()!.Click.Add(() => clicks++);
        above.Get<Button>()!.Click.Add(() => above.Active = false);
        TestInput.Click(above);
        TestInput.Click(below);
        Assert.Equal(0, clicks);
        // Players who keep clicking do it on purpose.
        TestInput.Click(below);
        TestInput.Click(below);
        Assert.Equal(2, clicks);

        TestInput.Click(language);
        TestInput.Click(language);
        Assert.True(language.Get<DropDown>()!.IsOpen);
        TestInput.Wait(0.5);
        TestInput.Click(language);
        Assert.False(language.Get<DropDown>()!.IsOpen);
    }

    /// <summary>For example rewards in a list that moves up, or the close buttons of several windows.</summary>
    [Theory]
    [InlineData(0.1, 2)]
    [InlineData(0.3, 3)]
    public void Equal_buttons_can_be_clicked_in_a_row_but_not_with_a_double_click(double pause, int expectedClicks)
    {
        var list = Make("""
            <Rect size="600 600">
              <Button name="Claim" size="400 100" style="Blue"/><Button name="Claim" size="400 100" style="Blue"/><Button name="Claim" size="400 100" style="Blue"/>
            </Rect>
            """, canvas);
        int clicks = 0;
        foreach (var button in list.GetAllInChildren<Button>())
            button.Click.Add(() =>
            {
                clicks++;
                button.Object.Destroy();
            });
        for (int i = 0; i < 3; i++)
        {
            TestInput.Click(new Vector2(540, 960));
            TestInput.Wait(pause);
        }
        Assert.Equal(expectedClicks, clicks);
    }

    [Fact]
    public void Pressed_button_moves_its_caption()
    {
        var shop = Make("""<Button size="400 120" style="Positive"><Label name="Text" anchor="Fill" text="Own words"/></Button>""", canvas);
        var caption = shop.Find("Text")!.Transform;
        Assert.Equal("Own words", caption.Get<Label>()!.Text);

        TestInput.Press(new(540, 960));
        TestInput.Step();
        Assert.True(caption.Position.Y < shop.Transform.Position.Y);

        TestInput.Release(new(540, 960));
        TestInput.Step();
        GameLoop.Step(1);
        GameLoop.Step(0);
        Assert.Equal((shop.Transform.Position, Vector3.One), (caption.Position, shop.Transform.LocalScale));
    }

    [Fact]
    public void Grid_positions_do_not_depend_on_the_scale_of_the_children()
    {
        var grid = Make("""
            <GridGroup size="300 200" cellSize="100 100" columns="3" align="Top" alignLastRow="true">
              <Rect/><Rect/><Rect/><Rect scale="1.5"/><Rect/>
            </GridGroup>
            """, canvas);
        var positions = grid.Transform.Children.Select(c => c.Position - grid.Transform.Position).Select(p => (p.X, p.Y));
        Assert.Equal([(-100f, 50f), (0, 50), (100, 50), (-50, -50), (50, -50)], positions);
    }

    [Fact]
    public void Controls_raise_Changed_only_if_their_value_changes()
    {
        var page = Make("""
            <Rect size="600 600">
              <Slider name="Volume" size="400 40" max="10" value="4" wholeNumbers="true"/>
              <ToggleGroup/>
              <Toggle name="A" size="50 50" isOn="true"/>
              <Toggle name="B" size="50 50"/>
              <DropDown name="Language" options="English, Test" size="300 80" at="0 200"/>
            </Rect>
            """, canvas);
        var log = new List<string>();
        var slider = page.Find("Volume")!.Get<Slider>()!;
        Toggle a = page.Find("A")!.Get<Toggle>()!, b = page.Find("B")!.Get<Toggle>()!;
        var choice = page.Find("Language")!.Get<DropDown>()!;
        slider.Changed.Add(v => log.Add($"slider {v}"));
        a.Changed.Add(v => log.Add($"a {v}"));
        b.Changed.Add(v => log.Add($"b {v}"));
        choice.Changed.Add(v => log.Add($"choice {v}"));

        slider.Value = 4;
        slider.Value = 4.4f;
        slider.Value = 7;
        slider.SetSilently(2);
        slider.Min = 20;
        slider.Max = 30;
        a.IsOn = true;
        b.IsOn = true;
        choice.Value = 0;
        choice.Value = 1;

        Assert.Equal(["slider 7", "slider 20", "a False", "b True", "choice 1"], log);
    }

    [Theory]
    [InlineData(1080, 1920, 40, 1080 - 40)]
    [InlineData(540, 960, 20, 540 - 20)]
    [InlineData(1000, 1000, 20.83, 1000 - 20.83)]
    public void Anchors_and_nested_groups_adapt_to_the_window(float width, float height, float left, float right)
    {
        Screen.Resize(width, height);
        var page = Make("""
            <Rect anchor="Fill" insets="40 0 40 0">
              <VerticalGroup name="List" anchor="StretchTop" size="0 10" spacing="10" padding="20 20 20 20" fillChildren="true" fitChildren="true">
                <SizeFitter/>
                <HorizontalGroup name="Row" spacing="10" fillChildren="true"><Rect name="One" size="100 50"/><Rect name="Two" size="100 80"/></HorizontalGroup>
                <Label name="Text" wrap="true" text="words that are far too long to stand on a single line of this page and so they wrap, on narrow windows and on square ones alike"/>
                <Rect name="Hidden" active="false" size="10 500"/>
              </VerticalGroup>
            </Rect>
            """, canvas);
        var area = ((RectTransform)page.Transform).ScreenArea;
        Assert.Equal(left, area.X, 0.1f);
        Assert.Equal(right, area.X + area.Width, 0.1f);

        RectTransform list = Rect("List"), row = Rect("List/Row"), one = Rect("List/Row/One"), text = Rect("List/Text");
        float inner = list.Width - 40;
        Assert.Equal((inner, 80), (row.Width, row.Height));
        Assert.Equal((inner - 10) / 2, one.Width, 0.01f);
        Assert.True(text.Object.Get<Label>()!.LineCount > 1);
        Assert.Equal(20 + 80 + 10 + text.Height + 20, list.Height, 0.01f);

        // Hiding an element closes the gap in the same frame.
        row.Object.Active = false;
        GameLoop.Step(0);
        Assert.Equal(20 + text.Height + 20, list.Height, 0.01f);

        RectTransform Rect(string path) => (RectTransform)page.Find(path)!.Transform;
    }

    [Theory]
    [InlineData(540, 960, 0, 540, 960)]
    [InlineData(3840, 2160, 1312.5, 1215, 2160)]
    [InlineData(1366, 700, 486.1, 393.75, 700)]
    public void Page_has_a_maximum_width_and_is_scaled_down_if_it_is_too_tall(float width, float height, float left, float pageWidth, float pageHeight)
    {
        Screen.Resize(width, height);
        var page = Make("<Rect anchor=\"Fill\" widest=\"1080\"><Rect name=\"Inner\" anchor=\"Fill\"/></Rect>", canvas);
        ((RectTransform)page.Transform).NeededHeight = 1920;
        // Tweens also set the scale. This must not undo the scaling that makes the page fit.
        page.Transform.LocalScale = Vector3.One;
        var area = ((RectTransform)page.Find("Inner")!.Transform).ScreenArea;
        Assert.Equal((left, pageWidth, pageHeight), (area.X, area.Width, area.Height), (a, b) =>
            Math.Abs(a.Item1 - b.Item1) < 0.1 && Math.Abs(a.Item2 - b.Item2) < 0.1 && Math.Abs(a.Item3 - b.Item3) < 0.1);
    }

    [Fact]
    public void Page_uses_its_wide_layout_only_in_wide_windows()
    {
        var page = Make("""
            <Rect anchor="Fill" widest="1080" opened="2500"><ScaleToFit open="1500"/>
              <Rect name="Upper" anchor="Fill"><WideLayout to="0.5" units="1000"/><Rect name="Bar" anchor="StretchTop" at="0 -100" size="0 100"/></Rect>
              <Rect name="Lower" anchor="StretchBottom" size="-40 700"><WideLayout from="0.5" to="1" insets="0 150 20 30"/>
                <VerticalGroup name="List" anchor="StretchTop" size="0 10" spacing="10" fillChildren="true"><SizeFitter/><WideLayout columns="2"/>
                  <Rect name="One" size="10 100"/><Rect name="Two" size="10 140"/>
                  <HorizontalGroup name="Three" size="10 100" fillChildren="true"><Rect name="Whole" size="10 10"/></HorizontalGroup>
                </VerticalGroup>
              </Rect>
            </Rect>
            """, canvas);
        Screen.Resize(540, 960);
        GameLoop.Step(0);
        Assert.Equal((0, 860, 540, 50), At("Upper/Bar"));
        Assert.Equal((10, 170, 520, 50), At("Lower/List/Three"));

        Screen.Resize(1600, 900);
        GameLoop.Step(0);
        // One unit is 0.6 pixels, so the page is 1500 pixels wide. Its left half shows 1000 units on 750 pixels.
        Assert.Equal((50, 750, 750, 75), At("Upper/Bar"));
        Assert.Equal((800, 750, 366, 60), At("Lower/List/One"));
        Assert.Equal((800, 750 - 90, 366, 60), At("Lower/List/Three"));
        Assert.Equal((800, 750 - 90, 366, 60), At("Lower/List/Three/Whole"));

        // The page is inactive while the window is resized.
        page.Active = false;
        Screen.Resize(540, 960);
        GameLoop.Step(0);
        page.Active = true;
        GameLoop.Step(0);
        Assert.Equal((0, 860, 540, 50), At("Upper/Bar"));
        Assert.Equal((10, 170, 520, 50), At("Lower/List/Three"));

        (int, int, int, int) At(string path)
        {
            var area = ((RectTransform)page.Find(path)!.Transform).ScreenArea;
            return ((int)MathF.Round(area.X), (int)MathF.Round(area.Y), (int)MathF.Round(area.Width), (int)MathF.Round(area.Height));
        }
    }

    [Fact]
    public void Text_grows_if_a_narrower_window_wraps_it()
    {
        Screen.Resize(1600, 900);
        var text = Make("""
            <Label anchor="StretchTop" text="a letter that fits on one line of a wide window, but needs several in a narrow one"><SizeFitter/></Label>
            """, canvas).Get<Label>()!;
        GameLoop.Step(0);
        Assert.Equal(1, text.LineCount);
        Screen.Resize(540, 960);
        GameLoop.Step(0);
        Assert.True(text.LineCount > 1);
        Assert.Equal(text.PreferredHeight, text.Rect.Height);
    }

    [Fact]
    public void List_scrolls_by_dragging_and_stops_at_its_ends()
    {
        var page = Make("""
            <ScrollView size="400 600">
              <VerticalGroup name="Content" anchor="StretchTop" size="0 0" fillChildren="true"><SizeFitter/>
                <Button name="First" size="400 300" style="Blue"/><Rect name="R2" size="400 300"/><Rect name="R3" size="400 300"/><Rect name="R4" size="400 300"/>
              </VerticalGroup>
            </ScrollView>
            """, canvas);
        var view = page.Get<ScrollView>()!;
        int clicks = 0;
        page.FindDeep("First")!.Get<Button>()!.Click.Add(() => clicks++);
        Assert.Equal((1f, 1200f), (view.VerticalPosition, view.Content.Height));

        view.Inertia = false;
        TestInput.Drag(new(540, 1100), new(540, 1400));
        // The drag starts in the second frame, after 30 of its 300 pixels.
        Assert.Equal(0.55f, view.VerticalPosition, 0.01f);
        Assert.Equal(0, clicks);

        view.VerticalPosition = -3;
        Assert.Equal(0, view.VerticalPosition);
        // A button that has been scrolled out of the mask can't be clicked.
        Assert.Throws<InvalidOperationException>(() => TestInput.Click("First"));
        TestInput.Drag(new(540, 900), new(540, 1200));
        TestInput.Wait(1);
        Assert.Equal(0, view.VerticalPosition, 0.001f);

        TestInput.ScrollTo(page.FindDeep("First")!);
        TestInput.Click("First");
        Assert.Equal((1, 1f), (clicks, view.VerticalPosition));
    }

    [Theory]
    [InlineData(60, 0, true)]
    [InlineData(10, 0, true)]
    [InlineData(60, 0.5, false)]
    public void List_keeps_scrolling_after_a_swipe_unless_the_finger_rests_first(int frameRate, double restSeconds, bool keepsScrolling)
    {
        var view = Make("<ScrollView size='400 600'><TouchArea/><Rect name='Content' anchor='StretchTop' size='0 9000'/></ScrollView>", canvas).Get<ScrollView>()!;
        Vector2 finger = new(540, 900);
        DeviceInput.Press(finger);
        NextFrame();
        for (int i = 0; i < frameRate / 10; i++)
        {
            DeviceInput.Move(finger += new Vector2(0, 3000f / frameRate));
            NextFrame();
        }
        for (int i = 0; i < restSeconds * frameRate; i++)
            NextFrame();
        DeviceInput.Release(finger);
        NextFrame();
        float position = view.Content.AnchoredPosition.Y;
        TestInput.Wait(1);
        Assert.Equal(keepsScrolling, view.Content.AnchoredPosition.Y - position > 20);
        view.VerticalPosition = 1;
        TestInput.Wait(0.5);
        Assert.Equal(1, view.VerticalPosition);

        void NextFrame() => GameLoop.StepEvenly(1.0 / frameRate);
    }

    /// <summary>A long frame has several steps, and a key counts as pressed in only one of them.</summary>
    [Fact]
    public void Keys_for_full_screen_also_work_in_long_frames()
    {
        DeviceInput.KeyDown(Key.F11);
        DeviceInput.KeyDown(Key.Alt);
        GameLoop.StepEvenly(0.1);
        Assert.True(WindowSettings.FullScreen);

        // Alt was pressed earlier, and both keys are released within this frame.
        DeviceInput.KeyUp(Key.Alt);
        DeviceInput.KeyDown(Key.Enter);
        DeviceInput.KeyUp(Key.Enter);
        GameLoop.StepEvenly(0.1);
        Assert.False(WindowSettings.FullScreen);

        // The keys also work while the player types, and don't submit the text.
        var field = MakeField("half a li");
        field.Focus();
        DeviceInput.KeyDown(Key.Alt);
        DeviceInput.KeyDown(Key.Enter);
        GameLoop.StepEvenly(0.1);
        Assert.True(WindowSettings.FullScreen && field.HasFocus);

        // Alt may still be held from typing a special character. Enter then submits the text.
        DeviceInput.Type('ę');
        GameLoop.StepEvenly(0.1);
        DeviceInput.KeyUp(Key.Enter);
        DeviceInput.KeyDown(Key.Enter);
        GameLoop.StepEvenly(0.1);
        Assert.True(WindowSettings.FullScreen && !field.HasFocus);
        WindowSettings.FullScreen = false;
    }

    [Fact]
    public void Horizontal_row_in_a_list_leaves_vertical_scrolling_to_the_list()
    {
        var page = Make("""
            <ScrollView size="400 600" content="List"><TouchArea/>
              <VerticalGroup name="List" anchor="StretchTop" size="0 0" fillChildren="true"><SizeFitter/>
                <ScrollView name="Row" size="400 600" content="Wares" horizontal="true" vertical="false"><TouchArea/><Rect name="Wares" anchor="Left" size="1200 600"/></ScrollView>
                <Rect name="Rest" size="400 900"/>
              </VerticalGroup>
            </ScrollView>
            """, canvas);
        ScrollView list = page.Get<ScrollView>()!, row = page.FindDeep("Row")!.Get<ScrollView>()!;
        list.Inertia = row.Inertia = false;
        TestInput.Drag(new(600, 1000), new(400, 1020));
        Assert.True(row.HorizontalPosition > 0);
        Assert.Equal(1, list.VerticalPosition);
        float position = row.HorizontalPosition;
        TestInput.Drag(new(540, 900), new(560, 1100));
        Assert.True(list.VerticalPosition < 1);
        list.VerticalPosition = 1;
        TestInput.Wheel(new(540, 900), -1);
        TestInput.Wait(0.1);
        Assert.True(list.VerticalPosition < 1);
        Assert.Equal(position, row.HorizontalPosition);
    }

    [Fact]
    public void Text_field_receives_all_keys_while_it_has_the_focus()
    {
        var page = Make("<TextInput name='Name' size='400 80' characterLimit='5'><TouchArea/><Label name='Display' anchor='Fill'/></TextInput>", canvas);
        var field = page.Get<TextInput>()!;
        field.Filter = (_, c) => char.IsLetter(c) ? c : '\0';
        string? submitted = null;
        field.Submitted.Add(text => submitted = text);

        TestInput.Click(page);
        DeviceInput.KeyDown(Key.W);
        TestInput.Type("W1ande<rer");
        Assert.Equal(("Wande", Vector2.Zero), (field.Text, Keys.Stick));
        TestInput.Tap(Key.Backspace);
        TestInput.Tap(Key.Enter);

        Assert.Equal(("Wand", null), (submitted, TextInput.Focused));
        Assert.Equal(Vector2.UnitY, Keys.Stick);

        // A surrogate pair is inserted completely or not at all.
        field.Filter = null;
        field.Type("🎃s");
        Assert.Equal("Wands", field.Text);
        field.Text = "Wand🎃";
        Assert.Equal("Wand", field.Text);
    }

    [Fact]
    public void Keys_edit_text_switch_fields_and_move_the_slider_under_the_mouse()
    {
        var page = Make("<Rect><TextInput name='One' size='400 80'><TouchArea/></TextInput><TextInput name='Two' at='0 100' size='400 "
            + "80'><TouchArea/></TextInput><Slider name='Sound' at='0 -100' size='400 80'><TouchArea/></Slider></Rect>", canvas);
        TextInput one = page.Find("One")!.Get<TextInput>()!, two = page.Find("Two")!.Get<TextInput>()!;
        TestInput.Click(one.Object);
        TestInput.Type("W🎃nd");
        foreach (var key in (Key[])[Key.Left, Key.Left, Key.Backspace])
            TestInput.Tap(key);
        TestInput.Type("a");
        TestInput.Tap(Key.Home);
        TestInput.Tap(Key.Delete);
        Assert.Equal("and", one.Text);
        TestInput.Tap(Key.Tab);
        TestInput.Type("er");
        Assert.Equal(("and", "er"), (one.Text, two.Text));
        TestInput.Tap(Key.Escape);

        var sound = page.Find("Sound")!.Get<Slider>()!;
        DeviceInput.Move(sound.Rect.ToScreen(default));
        TestInput.Tap(Key.Right);
        Assert.Equal(0.05f, sound.Value);
    }

    /// <summary><c>^A</c> stands for Control+A. Steps that aren't keys are typed as text.</summary>
    [Theory]
    [InlineData("^A Zoë", "Zoë")]
    [InlineData("^A ^X ^V ^V", "Ash of the ValeAsh of the Vale")]
    [InlineData("^C ^X", "Ash of the Vale")]
    [InlineData("Shift+Left Shift+Left Backspace", "Ash of the Va")]
    [InlineData("Shift+Home Right y", "Ash of the Valey")]
    [InlineData("Home Shift+End Left y", "yAsh of the Vale")]
    [InlineData("Control+Left Control+Left Shift+Control+Left Delete", "Ash the Vale")]
    [InlineData("Home Shift+Control+Right ^C End ^V", "Ash of the ValeAsh ")]
    [InlineData("^A Control+Right ^Z y", "Ash of the Valey")]
    public void Keys_select_text_in_a_field(string steps, string expected)
    {
        var field = MakeField("Ash of the Vale");
        Device.Clipboard = "";
        field.Focus();
        foreach (string step in steps.Split(' '))
        {
            var parts = step.Split('+');
            if (!Enum.TryParse(parts[^1], out Key key))
            {
                TestInput.Type(step[0] == '^' ? ((char)(step[1] - '@')).ToString() : step);
                continue;
            }
            var modifiers = Array.ConvertAll(parts[..^1], Enum.Parse<Key>);
            Array.ForEach(modifiers, DeviceInput.KeyDown);
            TestInput.Tap(key);
            Array.ForEach(modifiers, DeviceInput.KeyUp);
        }
        Assert.Equal(expected, field.Text);
    }

    /// <summary><c>positions</c> contains pairs: the characters before which the mouse button is pressed and released.</summary>
    [Theory]
    [InlineData("yAsh of the Vale", 0, 0)]
    [InlineData("Ashy of the Vale", 3, 3)]
    [InlineData("Ashyof the Vale", 3, 4)]
    [InlineData("Ash yVale", 11, 4)]
    [InlineData("Ash y the Vale", 5, 5, 5, 5)]
    [InlineData("Ash of the y", 13, 13, 13, 13)]
    public void Mouse_selects_text_in_a_field(string expected, params int[] positions)
    {
        var field = MakeField("Ash of the Vale");
        for (int i = 0; i < positions.Length; i += 2)
        {
            DeviceInput.Move(PointBefore(positions[i]));
            TestInput.Step();
            TestInput.Drag(PointBefore(positions[i]), PointBefore(positions[i + 1]), 2);
        }
        TestInput.Type("y");
        Assert.Equal(expected, field.Text);

        Vector2 PointBefore(int letter) => field.Rect.ToScreen(new(field.Rect.Area.X + field.Display!.Arranged().CursorAt(letter), 0));
    }

    [Fact]
    public void Text_of_a_secret_field_cannot_be_copied()
    {
        var field = MakeField("Ash");
        field.Secret = true;
        Device.Clipboard = "Vale";
        field.Focus();
        TestInput.Type("\u0001\u0003\u0018");
        Assert.Equal(("Ash", "Vale"), (field.Text, Device.Clipboard));
    }

    private TextInput MakeField(string text)
    {
        var field = Make("<TextInput size='600 80'><TouchArea/><Label name='Display' anchor='Fill' align='Left' wrap='false'/></TextInput>", canvas)
            .Get<TextInput>()!;
        field.Text = text;
        return field;
    }

    /// <summary>Copies must have all settings of their template, however a property stores its value.</summary>
    [Fact]
    public void Copies_keep_all_settings_of_UI_components()
    {
        var lost = new List<string>();
        foreach (var type in Authoring.Components.Values.Where(t => t.Assembly == typeof(Graphic).Assembly && t.Namespace == "Engine"))
        {
            if (!typeof(Graphic).IsAssignableFrom(type) && !typeof(Control).IsAssignableFrom(type) && !typeof(LayoutGroup).IsAssignableFrom(type)
                && type != typeof(RectTransform) && type != typeof(Canvas) && type != typeof(CanvasGroup) && type != typeof(LayoutElement)
                && type != typeof(ScrollView))
                continue;
            foreach (var property in type.GetProperties().Where(p => p.SetMethod?.IsPublic == true && !p.IsDefined(typeof(NotAuthoredAttribute))
                && p.DeclaringType!.IsSubclassOf(typeof(Component)) && p.DeclaringType != typeof(Transform)))
            {
                var template = new SceneObject("T", typeof(RectTransform));
                var component = type == typeof(RectTransform) ? template.Transform : template.Add(type);
                if (DifferentValue(property.GetValue(component), property.PropertyType) is not { } newValue)
                    continue;
                property.SetValue(component, newValue);
                object? set = property.GetValue(component), copied = property.GetValue(Cloner.Copy(template).Get(type));
                if (!Equals(set, copied))
                    lost.Add($"{type.Name}.{property.Name}: {set} became {copied}");
            }
        }
        Assert.Empty(lost);

        static object? DifferentValue(object? value, Type type) => value switch
        {
            bool yes => !yes,
            int number => number + 1,
            float number => number == 0.5f ? 0.25f : 0.5f,
            Vector2 => new Vector2(3, 4),
            Vector4 => new Vector4(1, 2, 3, 4),
            Color => new Color(0.25f, 0.5f, 0.75f),
            Enum => Enum.ToObject(type, 2),
            _ when type == typeof(Sprite) => Sprite.Icon("Sword"),
            _ => null,
        };
    }
}
