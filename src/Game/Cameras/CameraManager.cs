using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>
/// Manages the virtual cameras, one for each <see cref="CameraState"/>. Determines which one is shown, what it follows, and how it zooms and shakes.
/// </summary>
public partial class CameraManager : Component
{
    // How long a camera takes to catch up with its target, in seconds.
    private const float SmoothDamping = 2, NarrowDamping = 0.7f;
    private const float UsualDamping = 0.4f;
    private const float MenuSize = 3;
    private const float MenuPulseSize = 2.75f;

    /// <summary>All virtual cameras of the scene.</summary>
    [NotAuthored] public CameraClass[] cameras = [];

    [NotAuthored] public CameraState currentCameraState;

    /// <summary>The virtual camera that shakes.</summary>
    [NotAuthored] public VirtualCamera virtualCameraNoise = null!;

    [NotAuthored] public bool isShaking;

    public GameCamera mainCamera = null!;

    /// <summary>Not used by the code: the camera that draws the 3D models in windows and menus.</summary>
    public GameCamera? ui3dCamera;

    /// <summary>Not used by the code: the camera that draws objects in front of everything else.</summary>
    public GameCamera? overlayCamera;

    /// <summary>Not used by the game.</summary>
    public float defaultFieldOfView = 44;

    /// <summary>Light on the object that the current cinematic shows, or null.</summary>
    [NotAuthored] public SceneObject? currentFocusHighlight;

    private Routine? shake;
    private bool isCinematicOn;
    private Vector3? focusOffset;

    /// <summary>Raised when the hero has entered the zone of a cinematic. Argument: the cinematic's key.</summary>
    public Event<string> OnCinematicTrigger = new();

    protected override void Created()
    {
        RootManager.cameraManager = this;
        cameras = [.. Scene.FindAll<VirtualCamera>().Select(static c => new CameraClass(Enum.Parse<CameraState>(c.Name), c, c.FieldOfView))];
        virtualCameraNoise = Camera(CameraState.Default);
    }

    /// <summary>Returns the virtual camera for a state. Throws if there is none.</summary>
    public VirtualCamera Camera(CameraState cameraState) => Record(cameraState).camera;

    public Transform GetCameraTransform(CameraState state) => Camera(state).Transform;

    public void SwitchCameraTo(CameraState desiredState)
    {
        foreach (var record in cameras)
        {
            bool isWanted = record.state == desiredState;
            record.camera.Priority = isWanted ? 1 : 0;
            if (isWanted)
                currentCameraState = desiredState;
        }
    }

    public void SwitchToMenu() => SwitchCameraTo(CameraState.Menu);

    public void SwitchToGame() => SwitchCameraTo(CameraState.Default);

    public void BindCurrentCameraTo(Transform bindedTransform, bool withLookAt = false) => BindCameraTo(currentCameraState, bindedTransform, withLookAt);

    public void BindCameraTo(CameraState cameraState, Transform? bindedTransform, bool withLookAt = false, Transform? lookAtTransform = null)
    {
        var camera = Camera(cameraState);
        camera.Follow = bindedTransform;
        if (withLookAt)
            camera.LookAt = lookAtTransform.OrNull() ?? bindedTransform;
    }

    /// <summary>Makes all cameras except the menu's follow an object, and switches to one of them.</summary>
    public void BindAllCameras(Transform cameraOwner, CameraState switchToState = CameraState.Default)
    {
        foreach (var record in cameras)
            if (record.state != CameraState.Menu)
                record.camera.Follow = cameraOwner;
        // If the hero has been revived during a boss fight, his camera must keep following the point between him and the boss.
        if (shownBoss.Alive() && lead.Alive())
            BindCameraTo(CameraState.Default, lead);
        if (switchToState != currentCameraState)
            SwitchCameraTo(switchToState);
    }

    public void Zoom(float zoomFactor, float duration)
    {
        var record = Record(currentCameraState);
        record.isZoomed = true;
        TweenLens(record, record => record.camera.FieldOfView * zoomFactor, duration);
    }

    /// <summary>Restores the field of view of all zoomed cameras. If the hero has died during the zoom, another camera is active now.</summary>
    public void ResetZoom(float duration)
    {
        foreach (var record in cameras)
        {
            if (!record.isZoomed)
                continue;
            record.isZoomed = false;
            TweenLens(record, static record => record.defaultFieldOfView, duration);
        }
    }

    /// <summary>Changes a camera's field of view gradually. Stops a zoom that is still running, which would otherwise overwrite the new value.</summary>
    private static void TweenLens(CameraClass record, Func<CameraClass, float> goal, float duration)
    {
        string id = "Zoom" + record.state;
        Tweens.StopId(id);
        record.camera.TweenFieldOfView(goal(record), duration).Ease(Ease.InOutSine).Id(id);
    }

    /// <summary>Makes the camera follow its target more slowly, for example during pans and rides, or restores the normal speed.</summary>
    /// <param name="isRide">
    /// Whether the target moves fast. In a narrow game window, the camera then follows it more closely. Otherwise the target would leave the screen.
    /// </param>
    public void SmoothCamera(bool active, bool isRide = false)
    {
        var camera = Camera(currentCameraState);
        float damping = active ? SmoothDamping : UsualDamping;
        camera.TweenDamping(new(isRide && !Canvas.IsWide ? NarrowDamping : damping, damping, damping), 0.25).Ease(Ease.InOutSine);
        camera.TweenAimDamping(new(damping), 0.25).Ease(Ease.InOutSine);
    }

    /// <param name="overridePrevious">Whether to replace a shake that is still running. Otherwise the new shake is ignored.</param>
    public void TriggerShake(CameraShake shakeType, bool overridePrevious = false)
    {
        if (!SaveManager.options.cameraShakeOn)
            return;
        if (isShaking)
        {
            if (!overridePrevious)
                return;
            shake?.Stop();
            virtualCameraNoise.NoiseAmplitude = virtualCameraNoise.NoiseFrequency = 0;
        }
        shake = Run(shakeType switch
        {
            CameraShake.Large => ShakeCamera(duration: 0.5f, amplitude: 4, fadeOutTime: 0.5f, frequency: 0.07f),
            CameraShake.Medium => ShakeCamera(duration: 0.3f, amplitude: 3, fadeOutTime: 0.4f, frequency: 0.075f),
            CameraShake.Small => ShakeCamera(duration: 0.2f, amplitude: 2, fadeOutTime: 0.3f, frequency: 0.085f),
            CameraShake.ExtraSmall => ShakeCamera(duration: 0.1f, amplitude: 1, fadeOutTime: 0.2f, frequency: 0.09f),
            _ => throw new ArgumentOutOfRangeException(nameof(shakeType)),
        });
    }

    /// <summary>Increases the shake for <paramref name="duration"/> seconds, keeps it at its maximum for the same time, and then fades it out.</summary>
    public IEnumerator ShakeCamera(float duration, float amplitude, float fadeOutTime, float frequency = 0.5f)
    {
        isShaking = true;
        virtualCameraNoise.NoiseFrequency = frequency;
        for (float t = 0; t < duration; t += Time.Step)
        {
            virtualCameraNoise.NoiseAmplitude = amplitude * Math.Clamp(t / duration, 0, 1);
            yield return null;
        }
        for (float t = 0; t < duration; t += Time.Step)
            yield return null;
        for (float t = 0; t < fadeOutTime; t += Time.Step)
        {
            virtualCameraNoise.NoiseAmplitude = amplitude - amplitude * Math.Clamp(t / fadeOutTime, 0, 1);
            yield return null;
        }
        virtualCameraNoise.NoiseAmplitude = 0;
        isShaking = false;
    }

    /// <summary>Zooms the menu's camera in briefly.</summary>
    public void MenuEffect()
    {
        var camera = Camera(CameraState.Menu);
        camera.OrthographicSize = MenuSize;
        camera.TweenOrthographicSize(MenuPulseSize, 0.25).Ease(Ease.InOutSine)
            .OnEnd(() => camera.TweenOrthographicSize(MenuSize, 0.25).Ease(Ease.InOutSine));
    }

    /// <summary>Freezes the hero for a cinematic, or releases him.</summary>
    public void DisablePlayer(bool state)
    {
        var player = ST.GameplayManager.player;
        ST.UIManager.joyStick?.OnPointerUp();
        player.rb.Velocity = default;
        player.coveredByUi.Set(this, state);
        player.Disable(this, state);
        player.immunity.Set(this, state);
        if (player.IsDead)
            return;
        player.HolsterWeapons(state);
        player.SwitchState(player.Standing);
    }

    /// <summary>Shows an object of the world up close while the hero waits.</summary>
    /// <param name="text">Caption shown together with the highlight.</param>
    /// <param name="distance">Factor for the camera's distance. Use more than 1 for large objects.</param>
    public void CinematicOn(
        Transform targetBody, Transform targetLookAt, string? audioKey = null, bool withHighlight = true, string? text = null,
        Color? textColor = null, bool pauseMusic = true, float distance = 1)
    {
        if (isCinematicOn)
            return;
        isCinematicOn = true;
        var focus = Camera(CameraState.Focus);
        focus.Offset = (focusOffset ??= focus.Offset) * distance;
        if (!string.IsNullOrEmpty(audioKey))
            ST.AudioManager.PlaySound(audioKey);
        if (withHighlight && !currentFocusHighlight.Alive())
            currentFocusHighlight = ST.ContentManager.InstantiatePrefabNonAsync("FocusHighlight", targetBody.Position, Quaternion.Identity);
        ST.UIManager.FadeOut(0.4f);
        if (!string.IsNullOrEmpty(text) && currentFocusHighlight.OrNull()?.GetInChildren<BossFocusGroup>()?.text is { } caption)
        {
            if (textColor is { R: < 0.5f, G: < 0.5f })
                caption.Label?.Style = "BannerDark";
            caption.Text = text;
            caption.Color = (textColor ?? Color.White) with { A = 0 };
            caption.TweenAlpha(1, 0.5).Delay(0.6);
            caption.Transform.LocalPosition *= MathF.Sqrt(distance);
            caption.Transform.LocalScale = new(3.5f);
            caption.Transform.TweenScale(1, 0.5).Delay(0.6).Ease(Ease.OutBack);
        }
        if (pauseMusic)
            ST.AudioManager.PauseMusic(true);
        DisablePlayer(true);
        ST.UIManager.HideAllMainCanvas(true);
        BindCameraTo(CameraState.Focus, targetBody, withLookAt: true, targetLookAt);
        SwitchCameraTo(CameraState.Focus);
        this.CallAfter(() => Zoom(0.6f, 0.25f), 0.6f);
        this.CallAfter(() => Zoom(0.9f, 3), 0.85f);
    }

    public void CinematicOff(bool continueMusic = true)
    {
        if (!isCinematicOn)
            return;
        isCinematicOn = false;
        ST.UIManager.FadeOut(0.65f);
        if (continueMusic)
            ST.AudioManager.PauseMusic(false);
        DisablePlayer(false);
        ST.UIManager.HideAllMainCanvas(false);
        if (currentFocusHighlight.Alive())
            currentFocusHighlight.Destroy();
        currentFocusHighlight = null;
        ResetZoom(0.35f);
        // If the hero has died meanwhile, another camera shows him.
        if (currentCameraState == CameraState.Focus)
            SwitchCameraTo(CameraState.Default);
    }

    /// <summary>Whether <see cref="OnCinematicTrigger"/> has any listeners.</summary>
    public bool IsCinematicAwaited => OnCinematicTrigger.IsHeard;

    public void TriggerCinematicEvent(string cinematicKey) => OnCinematicTrigger.Raise(cinematicKey);

    private CameraClass Record(CameraState state)
    {
        // Use a loop, because a lambda would allocate memory every frame.
        foreach (var record in cameras)
            if (record.state == state)
                return record;
        throw new InvalidOperationException($"There is no camera \"{state}\".");
    }

    /// <summary>A virtual camera and the state in which it is shown.</summary>
    /// <param name="defaultFieldOfView">Field of view before any zoom.</param>
    public sealed class CameraClass(CameraState state, VirtualCamera camera, float defaultFieldOfView)
    {
        public readonly CameraState state = state;
        public readonly VirtualCamera camera = camera;
        public readonly float defaultFieldOfView = defaultFieldOfView;
        public bool isZoomed;
    }
}
