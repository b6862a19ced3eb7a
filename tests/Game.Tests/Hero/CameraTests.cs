using System.Numerics;

namespace Game.Tests;

public class CameraTests
{
    private readonly PlayerController hero = HeroGround.Enter();

    private static CameraManager Cameras => ST.CameraManager;

    [Fact]
    public void New_camera_shake_is_ignored_during_another_unless_forced()
    {
        var noise = Cameras.virtualCameraNoise;
        Cameras.TriggerShake(CameraShake.Large);
        TestInput.Wait(0.6);
        Cameras.TriggerShake(CameraShake.Medium);
        Assert.Equal(4, noise.NoiseAmplitude, 0.2f);
        Cameras.TriggerShake(CameraShake.Medium, overridePrevious: true);
        Assert.True(noise.NoiseAmplitude < 0.5f);
        TestInput.Wait(0.5);
        Assert.Equal(3, noise.NoiseAmplitude, 0.3f);
        TestInput.Wait(0.6);
        Assert.Equal((0, false), (noise.NoiseAmplitude, Cameras.isShaking));

        SaveManager.options.cameraShakeOn = false;
        try
        {
            Cameras.TriggerShake(CameraShake.Large, overridePrevious: true);
            Assert.False(Cameras.isShaking);
        }
        finally
        {
            SaveManager.options.cameraShakeOn = true;
        }
    }

    /// <summary>A window that pauses the game can open in the middle of a fight.</summary>
    [Fact]
    public void Camera_does_not_shake_while_the_game_is_paused()
    {
        Cameras.TriggerShake(CameraShake.Large);
        TestInput.Wait(0.7);
        Time.Stopped.Set(this, true);
        TestInput.Wait(1);
        var rotation = GameCamera.World!.Transform.Rotation;
        TestInput.Wait(0.1);
        Assert.Equal(rotation, GameCamera.World.Transform.Rotation);
    }

    [Fact]
    public void Camera_shows_both_the_hero_and_his_distant_target()
    {
        var camera = GameCamera.World!;
        float halfWidth = MathF.Tan(camera.FieldOfView * MathF.PI / 360) * camera.Aspect * Cameras.Camera(CameraState.Default).Offset.Length();
        var enemy = TestGame.AddEnemy(hero.Transform.Position + camera.Transform.Right * (halfWidth * 1.3f));
        hero.targeter!.targetDistance = 1e4f;
        Assert.True(camera.ToViewport(enemy.Transform.Position).X > 1);
        TestInput.Wait(4);
        Assert.InRange(camera.ToViewport(enemy.Transform.Position).X, 0.5f, 0.95f);
        Assert.InRange(camera.ToViewport(hero.Transform.Position).X, 0.1f, 0.5f);
        enemy.Object.DestroyNow();
        TestInput.Wait(4);
        Assert.Equal(0.5f, camera.ToViewport(hero.Transform.Position).X, 0.02f);
    }

    /// <summary>It helps players to find him, but would only distract from a small fight.</summary>
    [Theory]
    [InlineData(4, 0.1f)]
    [InlineData(10, 1)]
    public void Heros_bright_rim_grows_with_the_crowd(int enemyCount, float strength)
    {
        CameraRig.HeroMarked = 0;
        for (int i = 0; i < enemyCount; i++)
            TestGame.AddEnemy(hero.Transform.Position + new Vector3(i * 0.4f, 0, 3), 1e6f);
        TestInput.WaitUntil(() => hero.inCombat);
        TestInput.Wait(1);
        Assert.Equal(strength, CameraRig.HeroMarked, 0.1f);
    }

    [Fact]
    public void Hero_stays_in_view_while_he_lands_from_the_sky()
    {
        hero.Run(hero.HeroicLanding());
        while (hero.heroicLanding)
        {
            TestInput.Wait(0.1);
            Assert.InRange(GameCamera.World!.ToViewport(hero.bodyTransform.Position).Y, 0, 0.95f);
        }
    }

    [Fact]
    public void Cinematic_disables_the_hero_until_it_ends()
    {
        float fieldOfView = Cameras.Camera(CameraState.Focus).FieldOfView;
        HeroGround.Steer(new(0, 1));
        TestInput.Wait(0.3);
        HeroGround.Steer(default);
        var boss = TestGame.AddEnemy(new(0, 0, 12));
        Cameras.CinematicOn(boss.Transform, boss.centerTransform, text: "Wargoth");
        TestInput.Wait(1.5);
        Assert.Equal((CameraState.Focus, true, false), (Cameras.currentCameraState, hero.isDisabled, hero.CanTakeDamage));
        Assert.Equal("Wargoth", Cameras.currentFocusHighlight!.Get<BossFocusGroup>()!.text.Text);
        Assert.True(Cameras.Camera(CameraState.Focus).FieldOfView < fieldOfView * 0.65f);

        Cameras.CinematicOff();
        TestInput.Wait(3.5);
        Assert.Equal((CameraState.Default, false, true), (Cameras.currentCameraState, hero.isDisabled, hero.CanTakeDamage));
        Assert.False(Cameras.currentFocusHighlight.Alive());
        Assert.Equal(fieldOfView, Cameras.Camera(CameraState.Focus).FieldOfView, 0.01f);
    }

    [Fact]
    public void Hero_revived_during_a_cinematic_waits_for_its_end_and_stays_immune()
    {
        hero.RevivePlayer(respawnAtCheckPoint: false, enableResImmunity: true, ignoreMusic: true);
        TestInput.Wait(2);
        Cameras.CinematicOn(hero.Transform, hero.Transform);
        TestInput.Wait(2.5);
        Assert.Equal((false, true, false), (hero.playerReviving, hero.isDisabled, hero.rb.IsKinematic));
        Cameras.CinematicOff();
        Assert.Equal((false, true), (hero.isDisabled, hero.isImmune));
        TestInput.Wait(2);
        Assert.False(hero.isImmune);
    }

    /// <summary>Cold, water and falls can kill the hero during a cinematic.</summary>
    [Fact]
    public void Hero_who_dies_during_a_cinematic_can_move_after_his_revival()
    {
        Cameras.CinematicOn(hero.Transform, hero.Transform);
        TestInput.Wait(0.5);
        hero.Die();
        TestInput.Wait(1);
        Cameras.CinematicOff();
        Assert.Equal(CameraState.Lose, Cameras.currentCameraState);
        hero.RevivePlayer(respawnAtCheckPoint: false, enableResImmunity: false, ignoreMusic: true);
        TestInput.Wait(5);
        Assert.True(hero.CanOperate);
    }

    /// <summary>For example, a tutorial zooms in, and poison kills the hero meanwhile.</summary>
    [Fact]
    public void Zoom_that_ends_after_the_hero_has_died_is_reset()
    {
        var camera = Cameras.Camera(CameraState.Default);
        float fieldOfView = camera.FieldOfView;
        Cameras.Zoom(0.85f, 0.2f);
        TestInput.Wait(0.5);
        hero.Die();
        Assert.Equal(CameraState.Lose, Cameras.currentCameraState);
        Cameras.ResetZoom(0.2f);
        TestInput.Wait(0.5);
        Assert.Equal(fieldOfView, camera.FieldOfView, 0.01f);
    }
}
