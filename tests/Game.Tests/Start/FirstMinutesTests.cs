using System.Numerics;

namespace Game.Tests;

/// <summary>Tests the events around the first quests.</summary>
public class FirstMinutesTests
{
    /// <summary>If the game was closed near the lighthouse, the wolves have already come. Otherwise they would attack again at each start.</summary>
    [Theory]
    [InlineData(-11, 9, 3)]
    [InlineData(-50, -45, 0)]
    public void Wolves_come_when_the_hero_gets_halfway_to_the_lighthouse(float startX, float startZ, int wolves)
    {
        var hero = TestGame.StartWithHero();
        TestGame.AddWorld();
        Vector3 lighthouse = new(-56, 0, -50);
        var progress = ST.SaveManager.playerProgressData;
        progress.tutorialProgressData["OnBoardingTutorial"] = true;
        progress.questSaveData.activeQuests = [new() { id = 5, state = QuestState.InProgress, objectives = [new() { targetPosition = lighthouse, targetAmount = 1 }] }];
        hero.Transform.Position = new(startX, 0, startZ);
        SceneObject.Create("First minutes").Add<FirstMinutes>();
        TestInput.Wait(0.1);
        hero.Transform.Position = lighthouse;
        TestInput.Wait(1);
        Assert.Equal(wolves, ST.EnemyManager.activeEnemies.Count);
    }
}
