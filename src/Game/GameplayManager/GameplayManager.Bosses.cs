using System.Numerics;

namespace Game;

// Boss fights and the celebration of victories.
public partial class GameplayManager
{
    private const string BossMusic = "BossTheme", BossText = "BossText";

    /// <summary>Whether the victory over a boss is being celebrated.</summary>
    [NotAuthored] public bool specialBossEffectIsActive;

    public bool IsInBossFight() => activeBossFight.Alive() && !activeBossFight.IsDead;

    /// <summary>Starts the fight with a boss: shows its health bar and plays its music. Does nothing during another boss fight.</summary>
    public void SetBossHealthBar(EnemyBoss boss)
    {
        if (IsInBossFight())
            return;
        activeBossFight = boss;
        UI.footer.OrNull()?.RedirectToGameplay();
        if (UI.bossHeaderController.Alive())
        {
            UI.bossHeaderController.Object.Active = true;
            UI.bossHeaderController.UpdateBar(boss);
        }
        regionController.OrNull()?.HideRegionNotification();
        if (gameMode == GameMode.OpenWorld)
            UI.headerController.OrNull()?.HideExtraContainers();
        ST.CameraManager.StartBossView(boss);
        OnBossFightStart.Raise(boss);
        if (Rules.hasBossMusic)
            ST.AudioManager.PlayMusic(MusicOf(boss), dontPlayIfSame: true);
        ActiveMode?.BossFight(true);
    }

    /// <summary>Ends the current boss fight: hides the health bar, and resets the camera and the music.</summary>
    public void ResetBossHealthBar()
    {
        if (!IsInBossFight())
            return;
        if (UI.bossHeaderController.Alive())
            UI.bossHeaderController.Object.Active = false;
        if (gameMode == GameMode.OpenWorld)
            UI.headerController.OrNull()?.ShowIfNeededExtraContainers();
        activeBossFight = null;
        ST.CameraManager.EndBossView();
        OnBossFightEnd.Raise();
        if (ActiveMode?.Music is { } music)
            ST.AudioManager.PlayMusic(music);
        else if (gameMode == GameMode.OpenWorld)
            PlayWorldMusic();
        ActiveMode?.BossFight(false);
    }

    internal string MusicOf(EnemyBoss boss) =>
        boss.isEventBoss && seasonalEventsController.OrNull()?.GetMusicForEventAndType(EventMusicType.BossFight, boss.seasonalEventType) is { Length: > 0 } own
            ? own
            : BossMusic;

    /// <summary>Celebrates a victory with slow motion, a close view of the defeated boss, and its name. Everything uses real time.</summary>
    public async Task BossDefeated(EnemyBoss enemyBoss)
    {
        if (specialBossEffectIsActive)
            return;
        var camera = ST.CameraManager;
        var head = enemyBoss.headTransform;
        string name = enemyBoss.bossName;
        float distance = enemyBoss.victoryDistance;
        var position = enemyBoss.Transform.Position;
        var victoryCamera = camera.Camera(CameraState.Win);
        var defaultOffset = victoryCamera.Offset;
        // Position that the victory camera will have when it follows the boss.
        var eye = position + defaultOffset;
        var titlePosition = position + 2 * (eye - position).Flat().Unit() + new Vector3(0, 5, 0);
        // Close to the title. Further down, it would cover the hero.
        var namePosition = titlePosition - new Vector3(0, 1.2f, 0);
        var rotation = Rotations.Look(position - eye);
        specialBossEffectIsActive = true;
        var title = await Show(ST.Text("boss_defeated"), titlePosition, 0.65f);
        var caption = await Show(name, namePosition, 1.1f);
        if (!this.Alive())
            return;
        Drop(caption, namePosition, 10, 0);
        Drop(title, titlePosition, 15, 0.2);
        if (Rules.hasFanfare)
            ST.AudioManager.PlaySound("BossDefeated", isForced: true);
        victoryCamera.Offset = defaultOffset * distance;
        camera.SwitchCameraTo(CameraState.Win);
        if (head.Alive())
            camera.BindCurrentCameraTo(head, withLookAt: true);
        player.EnableResImmunity();
        TimeTweens.TweenScale(0.4f, 1).OnEnd(() =>
        {
            Fade(title);
            Fade(caption);
            this.CallAfter(() =>
            {
                // If the hero has died meanwhile, another camera shows him.
                if (camera.currentCameraState == CameraState.Win)
                    camera.SwitchCameraTo(CameraState.Default);
                TimeTweens.TweenScale(1, 1).OnEnd(() =>
                {
                    specialBossEffectIsActive = false;
                    victoryCamera.Offset = defaultOffset;
                    this.CallAfter(() => camera.BindCameraTo(CameraState.Win, player.OrNull()?.Transform), 2, isTimeScaleDependent: false);
                });
            }, 2.5f, isTimeScaleDependent: false);
        });

        async Task<WorldLabel?> Show(string text, Vector3 at, float size)
        {
            if ((await ST.ContentManager.InstantiatePrefab(BossText, at, rotation))?.Get<WorldLabel>() is not { } label)
                return null;
            label.Text = text;
            label.Alpha = 0;
            label.Transform.LocalScale *= size;
            return label;
        }

        static void Drop(WorldLabel? label, Vector3 to, float height, double delay)
        {
            if (!label.Alive())
                return;
            label.TweenAlpha(1, 0.5).From(0).Delay(delay).RealTime();
            label.Transform.TweenPosition(to, 0.5).From(to + new Vector3(0, height, 0)).Ease(Ease.OutBack).Delay(delay).RealTime();
        }

        static void Fade(WorldLabel? label)
        {
            if (label.Alive())
                label.TweenAlpha(0, 2.5).RealTime().OnEnd(() => label.Object.Destroy());
        }
    }
}
