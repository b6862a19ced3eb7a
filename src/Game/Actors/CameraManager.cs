using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>The virtual cameras, one for each state: which is shown, what they follow, how they zoom and shake.</summary>
public partial class CameraManager : Component
{
    private const float SmoothDamping = 2, NarrowDamping = 0.7f;
    private const float UsualDamping = 0.4f;
    private const float MenuSize = 3;
    private const float MenuPulseSize = 2.75f;

    /// <summary>All virtual cameras of the scene.</summary>
    [NotAuthored] public CameraClass[] cameras = [];

    [NotAuthored] public CameraState currentCameraState;

    /// <summary>The camera that shakes.</summary>
    [NotAuthored] public VirtualCamera virtualCameraNoise = null!;

    [NotAuthored] public bool isShaking;

    public GameCamera mainCamera = null!;

    /// <summary>Sees the models of the interface.</summary>
    public GameCamera? ui3dCamera;

    /// <summary>Sees what lies over everything.</summary>
    public GameCamera? overlayCamera;

    public float defaultFieldOfView = 44;

    /// <summary>The light on what a cinematic shows.</summary>
    [NotAuthored] public SceneObject? currentFocusHighlight;

    private Routine? shake;
    private Vector3? focusOffset;

    /// <summary>The hero has entered the zone of a cinematic with this key.</summary>
    public event Action<string>? OnCinematicTrigger;

    protected override void Created()
    {
        RootManager.cameraManager = this;
        cameras = [.. Scene.FindAll<VirtualCamera>().Select(static c => new CameraClass(Enum.Parse<CameraState>(c.Name), c, c.FieldOfView))];
        virtualCameraNoise = Camera(CameraState.Default);
    }

    /// <summary>Throws when no camera has the state.</summary>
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

    /// <summary>All but the menu's camera.</summary>
    public void BindAllCameras(Transform cameraOwner, CameraState switchToState = CameraState.Default)
    {
        foreach (var record in cameras)
            if (record.state != CameraState.Menu)
                record.camera.Follow = cameraOwner;
        // He was revived during a boss fight: his camera goes on following the point between the two.
        if (shownBoss.Alive() && lead.Alive())
            BindCameraTo(CameraState.Default, lead);
        if (switchToState != currentCameraState)
            SwitchCameraTo(switchToState);
    }

    public void Zoom(float zoomFactor, float duration) => TweenLens(Record(currentCameraState), record => record.camera.FieldOfView * zoomFactor, duration);

    /// <summary>Back to the lens as it was before any zoom.</summary>
    public void ResetZoom(float duration) => TweenLens(Record(currentCameraState), static record => record.defaultFieldOfView, duration);

    /// <summary>Ends a zoom that is still running, which would otherwise set the lens last.</summary>
    private static void TweenLens(CameraClass record, Func<CameraClass, float> goal, float duration)
    {
        string id = "Zoom" + record.state;
        Tweens.StopId(id);
        record.camera.TweenFieldOfView(goal(record), duration).Ease(Ease.InOutSine).Id(id);
    }

    /// <summary>Lets the camera swim along, for pans to things of interest.</summary>
    /// <param name="isRide">It follows somebody so fast that he would leave a narrow window at its side.</param>
    public void SmoothCamera(bool active, bool isRide = false)
    {
        var camera = Camera(currentCameraState);
        float damping = active ? SmoothDamping : UsualDamping;
        camera.TweenDamping(new(isRide && !Canvas.IsWide ? NarrowDamping : damping, damping, damping), 0.25).Ease(Ease.InOutSine);
        camera.TweenAimDamping(new(damping), 0.25).Ease(Ease.InOutSine);
    }

    /// <param name="overridePrevious">Ends a running shake; else it goes on and this one is dropped.</param>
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
            CameraShake.Large => ShakeCamera(0.5f, 4, 0.5f, 0.07f),
            CameraShake.Medium => ShakeCamera(0.3f, 3, 0.4f, 0.075f),
            CameraShake.Small => ShakeCamera(0.2f, 2, 0.3f, 0.085f),
            CameraShake.ExtraSmall => ShakeCamera(0.1f, 1, 0.2f, 0.09f),
            _ => throw new ArgumentOutOfRangeException(nameof(shakeType)),
        });
    }

    /// <summary>Rises and holds for the same time, then fades.</summary>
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

    /// <summary>The menu's camera nods in and out.</summary>
    public void MenuEffect()
    {
        var camera = Camera(CameraState.Menu);
        camera.OrthographicSize = MenuSize;
        camera.TweenOrthographicSize(MenuPulseSize, 0.25).Ease(Ease.InOutSine)
            .OnEnd(() => camera.TweenOrthographicSize(MenuSize, 0.25).Ease(Ease.InOutSine));
    }

    /// <summary>Freezes the hero for a cinematic, or gives him back.</summary>
    public void DisablePlayer(bool state)
    {
        var player = ST.GameplayManager.player;
        ST.UIManager.joyStick?.OnPointerUp();
        player.rb.Velocity = default;
        player.coveredByUi.Set(this, state);
        player.Disable(this, state);
        player.immunity.Set(this, state);
        player.HolsterWeapons(state);
        player.SwitchState(player.Standing);
    }

    /// <summary>Shows something of the world closely while the hero waits.</summary>
    /// <param name="text">The caption over it.</param>
    /// <param name="distance">Times the usual, for what is large.</param>
    public void CinematicOn(
        Transform targetBody, Transform targetLookAt, string? audioKey = null, bool withHighlight = true, string? text = null,
        Color? textColor = null, bool pauseMusic = true, float distance = 1)
    {
        if (currentCameraState == CameraState.Focus)
            return;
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
        BindCameraTo(CameraState.Focus, targetBody, true, targetLookAt);
        SwitchCameraTo(CameraState.Focus);
        this.CallAfter(() => Zoom(0.6f, 0.25f), 0.6f);
        this.CallAfter(() => Zoom(0.9f, 3), 0.85f);
    }

    public void CinematicOff(bool continueMusic = true)
    {
        if (currentCameraState != CameraState.Focus)
            return;
        ST.UIManager.FadeOut(0.65f);
        if (continueMusic)
            ST.AudioManager.PauseMusic(false);
        DisablePlayer(false);
        ST.UIManager.HideAllMainCanvas(false);
        if (currentFocusHighlight.Alive())
            currentFocusHighlight.Destroy();
        currentFocusHighlight = null;
        ResetZoom(0.35f);
        SwitchCameraTo(CameraState.Default);
    }

    /// <summary>Whether anybody listens for cinematics now.</summary>
    public bool IsCinematicAwaited => OnCinematicTrigger is not null;

    public void TriggerCinematicEvent(string cinematicKey) => OnCinematicTrigger?.Invoke(cinematicKey);

    private CameraClass Record(CameraState state)
    {
        // A loop, since this is asked in every frame and a lambda would allocate memory.
        foreach (var record in cameras)
            if (record.state == state)
                return record;
        throw new InvalidOperationException($"There is no camera \"{state}\".");
    }

    /// <summary>A virtual camera and what it serves.</summary>
    /// <param name="defaultFieldOfView">Its lens before any zoom.</param>
    public sealed class CameraClass(CameraState state, VirtualCamera camera, float defaultFieldOfView)
    {
        public readonly CameraState state = state;
        public readonly VirtualCamera camera = camera;
        public readonly float defaultFieldOfView = defaultFieldOfView;
    }
}
