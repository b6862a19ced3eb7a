using System.Numerics;

namespace Game.Tests;

public class JoystickTests
{
    private readonly Joystick stick;
    private readonly Vector2 middle;
    private readonly float radius;

    public JoystickTests()
    {
        Playing.Start();
        ST.UIManager.loading.Object.Active = false;
        if (ST.UIManager.MainMenuView?.startButton is { } start)
            start.Object.Destroy();
        stick = ST.UIManager.joyStick!;
        stick.SetInteractable(true);
        TestInput.Step();
        TestInput.Step();
        middle = Middle;
        radius = stick.background.Width / 2 * stick.canvas!.PixelFactor;
        SaveManager.options.isFloatingJoystick = false;
    }

    private Vector2 Middle => stick.background.ToScreen(stick.background.Area.Center);

    private void Touch(Vector2 push)
    {
        TestInput.Press(middle);
        TestInput.Step();
        TestInput.Move(middle + push * radius);
        TestInput.Step();
    }

    [Fact]
    public void A_thumb_pushes_it_and_lets_go()
    {
        int drags = 0;
        stick.OnDragging += () => drags++;
        Touch(new(0, 0.5f));
        Assert.Equal((0, 0.5f, true), (stick.Horizontal, MathF.Round(stick.Vertical, 2), stick.isTouching));
        // The knob covers half of the way that the thumb does.
        Assert.Equal(stick.background.Width / 8, stick.handle.AnchoredPosition.Y, 0.5f);
        TestInput.Move(middle + new Vector2(3, 0) * radius);
        TestInput.Step();
        Assert.Equal((1, 0), (stick.Horizontal, stick.Vertical));
        Assert.Equal((3, 270), (drags, MathF.Round(stick.rotationRect.LocalEulerAngles.Z)));

        TestInput.Release(middle + new Vector2(3, 0) * radius);
        TestInput.Step();
        Assert.Equal((Vector2.Zero, false), (stick.Direction, stick.isTouching));
        TestInput.Wait(0.5);
        Assert.Equal((Vector2.Zero, 0.25f), (stick.handle.AnchoredPosition, stick.group.Alpha));
    }

    [Fact]
    public void It_follows_a_thumb_that_leaves_it_if_the_player_wants()
    {
        SaveManager.options.isFloatingJoystick = true;
        TestInput.Press(middle);
        TestInput.Step();
        for (int i = 1; i <= 60; i++)
        {
            TestInput.Move(middle + new Vector2(2 * radius, i % 2));
            TestInput.Step();
        }
        // Three quarters of the half diagonal stay between thumb and base.
        Assert.Equal(2 * radius - 0.75f * radius * MathF.Sqrt(2), Middle.X - middle.X, 2f);
    }

    [Fact]
    public void Free_ground_has_the_base_where_it_is_pressed_until_the_player_lets_go()
    {
        var ground = Screen.Size * new Vector2(0.3f, 0.6f);
        TestInput.Press(ground);
        TestInput.Step();
        Assert.Equal((0, Vector2.Zero, true), (MathF.Round(Vector2.Distance(ground, Middle)), stick.Direction, stick.isTouching));
        TestInput.Move(ground + new Vector2(0, 2) * radius);
        TestInput.Step();
        Assert.Equal(new(0, 1), stick.Direction);

        // Somebody speaks to him: he stands still until he presses again.
        stick.OnPointerUp();
        TestInput.Move(ground + new Vector2(2, 0) * radius);
        TestInput.Step();
        Assert.Equal((Vector2.Zero, middle), (stick.Direction, Middle));

        TestInput.Release(ground);
        TestInput.Step();
        var window = SceneObject.Create("Window", ST.UIManager.OverlayCanvasRect, typeof(RectTransform));
        ((RectTransform)window.Transform).Size = stick.background.Size * 2;
        window.Transform.Position = stick.background.Position;
        window.Add<TouchArea>();
        TestInput.Press(ground);
        TestInput.Step();
        Assert.False(stick.isTouching);
    }

    [Fact]
    public void Keys_keep_it_from_clicks_take_it_from_a_finger_that_rests_and_leave_it_to_one_that_pushes()
    {
        var ground = Screen.Size * new Vector2(0.3f, 0.6f);
        TestInput.Press(ground);
        TestInput.Step();
        TestInput.HoldStick(new(1, 0));
        TestInput.Step();
        Assert.Equal((new(1, 0), middle), (stick.Direction, Middle));
        TestInput.Release(ground);
        TestInput.Step();
        // Who walks with keys does not even see where it is.
        Touch(new(0, 1));
        Assert.Equal(new(1, 0), stick.Direction);

        TestInput.HoldStick(default);
        TestInput.Step();
        Assert.Equal(new(0, 1), stick.Direction);

        TestInput.HoldStick(new(1, 0));
        TestInput.Release(middle);
        TestInput.Step();
        TestInput.HoldStick(default);
        TestInput.Step();
        Assert.Equal((Vector2.Zero, false), (stick.Direction, stick.isTouching));
        // Beside the middle of the base, which he does not see.
        TestInput.Press(middle + new Vector2(0.5f * radius, 0));
        TestInput.Step();
        Assert.Equal((Vector2.Zero, true), (stick.Direction, stick.isTouching));
    }

    [Fact]
    public void Switched_off_it_lets_go_and_takes_neither_thumb_nor_keys()
    {
        Touch(new(1, 0));
        stick.SetInteractable(false);
        Assert.Equal((0, false), (stick.Horizontal, stick.isTouching));
        TestInput.HoldStick(new(1, 0));
        Touch(new(0, 1));
        Assert.Equal((Vector2.Zero, false), (stick.Direction, stick.isTouching));

        stick.SetInteractable(true);
        TestInput.Step();
        Assert.Equal((new Vector2(1, 0), true), (stick.Direction, stick.isTouching));
        TestInput.HoldStick(default);
        TestInput.Step();
        Assert.Equal((Vector2.Zero, false), (stick.Direction, stick.isTouching));
    }

    [Theory]
    [InlineData(AxisOptions.Both, 0.2f, false, 0.2f, 0, 0, 0)]
    [InlineData(AxisOptions.Both, 0.2f, false, 0.21f, 0, 0.21f, 0)]
    [InlineData(AxisOptions.Horizontal, 0, false, 0.3f, 0.4f, 0.3f, 0)]
    [InlineData(AxisOptions.Vertical, 0, false, 0.3f, 0.4f, 0, 0.4f)]
    [InlineData(AxisOptions.Both, 0, true, 0.171f, 0.47f, 0, 1)]
    [InlineData(AxisOptions.Both, 0, true, -0.25f, 0.433f, -1, 1)]
    [InlineData(AxisOptions.Horizontal, 0, true, -0.1f, 0.9f, -1, 0)]
    public void Readings(AxisOptions axes, float deadZone, bool snaps, float x, float y, float horizontal, float vertical)
    {
        (stick.AxisOptions, stick.DeadZone, stick.SnapX, stick.SnapY) = (axes, deadZone, snaps, snaps);
        stick.input = new(x, y);
        stick.FormatInput();
        stick.HandleInput(stick.input.Length(), stick.input.Unit(), new(150), null);
        Assert.Equal((horizontal, vertical), (stick.Horizontal, stick.Vertical));
    }
}
