using System.Numerics;

namespace Game.Tests;

public class JoystickTests
{
    private readonly Joystick stick;
    private readonly Vector2 middle;
    private readonly float radius;

    public JoystickTests()
    {
        TestGame.Start();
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

    private void Push(Vector2 offset)
    {
        TestInput.Press(middle);
        TestInput.Step();
        TestInput.Move(middle + offset * radius);
        TestInput.Step();
    }

    [Fact]
    public void Joystick_follows_the_pointer_and_returns_when_released()
    {
        int drags = 0;
        stick.OnDragging += () => drags++;
        Push(new(0, 0.5f));
        Assert.Equal((0, 0.5f, true), (stick.Horizontal, MathF.Round(stick.Vertical, 2), stick.isTouching));
        // The knob moves half as far as the pointer.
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
    public void Floating_joystick_follows_a_pointer_that_leaves_it()
    {
        SaveManager.options.isFloatingJoystick = true;
        TestInput.Press(middle);
        TestInput.Step();
        for (int i = 1; i <= 60; i++)
        {
            TestInput.Move(middle + new Vector2(2 * radius, i % 2));
            TestInput.Step();
        }
        // The base follows the pointer, but stops short of it.
        Assert.Equal(2 * radius - 0.75f * radius * MathF.Sqrt(2), Middle.X - middle.X, 2f);
    }

    [Fact]
    public void Joystick_moves_to_where_the_player_presses_until_released()
    {
        var pressPosition = Screen.Size * new Vector2(0.3f, 0.6f);
        TestInput.Press(pressPosition);
        TestInput.Step();
        Assert.Equal((0, Vector2.Zero, true), (MathF.Round(Vector2.Distance(pressPosition, Middle)), stick.Direction, stick.isTouching));
        TestInput.Move(pressPosition + new Vector2(0, 2) * radius);
        TestInput.Step();
        Assert.Equal(new(0, 1), stick.Direction);

        // An NPC speaks to the hero, which releases the joystick. The hero stands still until the player presses again.
        stick.OnPointerUp();
        TestInput.Move(pressPosition + new Vector2(2, 0) * radius);
        TestInput.Step();
        Assert.Equal((Vector2.Zero, middle), (stick.Direction, Middle));

        TestInput.Release(pressPosition);
        TestInput.Step();
        var window = SceneObject.Create("Window", ST.UIManager.OverlayCanvasRect, typeof(RectTransform));
        ((RectTransform)window.Transform).Size = stick.background.Size * 2;
        window.Transform.Position = stick.background.Position;
        window.Add<TouchArea>();
        TestInput.Press(pressPosition);
        TestInput.Step();
        Assert.False(stick.isTouching);
    }

    [Fact]
    public void Keys_take_precedence_over_the_pointer()
    {
        var pressPosition = Screen.Size * new Vector2(0.3f, 0.6f);
        TestInput.Press(pressPosition);
        TestInput.Step();
        TestInput.HoldStick(new(1, 0));
        TestInput.Step();
        Assert.Equal((new(1, 0), middle), (stick.Direction, Middle));
        TestInput.Release(pressPosition);
        TestInput.Step();
        // While the player uses keys, the joystick is hidden and the pointer has no effect.
        Push(new(0, 1));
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
        // The base is still hidden. Pressing next to its center must not move the stick.
        TestInput.Press(middle + new Vector2(0.5f * radius, 0));
        TestInput.Step();
        Assert.Equal((Vector2.Zero, true), (stick.Direction, stick.isTouching));
    }

    [Fact]
    public void Disabled_joystick_ignores_pointer_and_keys()
    {
        Push(new(1, 0));
        stick.SetInteractable(false);
        Assert.Equal((0, false), (stick.Horizontal, stick.isTouching));
        TestInput.HoldStick(new(1, 0));
        Push(new(0, 1));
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
    public void Input_is_limited_by_axes_dead_zone_and_snapping(
        AxisOptions axes, float deadZone, bool snaps, float x, float y, float horizontal, float vertical)
    {
        stick.AxisOptions = axes;
        stick.DeadZone = deadZone;
        stick.SnapX = snaps;
        stick.SnapY = snaps;
        stick.input = new(x, y);
        stick.FormatInput();
        stick.HandleInput(stick.input.Length(), stick.input.Unit(), new(150), cam: null);
        Assert.Equal((horizontal, vertical), (stick.Horizontal, stick.Vertical));
    }
}
