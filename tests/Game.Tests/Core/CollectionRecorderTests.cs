namespace Game.Tests;

public class CollectionRecorderTests
{
    [Fact]
    public void Recorder_counts_what_the_hero_collects_unless_it_is_paused()
    {
        var hub = TestGame.Start();
        TestGame.AddHero(hub);
        var recorder = hub.Object.Add<CollectionRecorder>();
        Assert.Null(recorder.EndRecording());

        recorder.StartRecording();
        hub.playerLevelController.GainXp(10.9f);
        hub.OnItemLoot.Raise(Drop(ItemDropType.Item, ItemRank.Epic));
        hub.OnItemLoot.Raise(Drop(ItemDropType.Consumable, ItemRank.Epic));
        hub.OnCurrencyLoot.Raise(Drop(ItemDropType.Currency, ItemRank.Basic));
        recorder.PauseRecording();
        hub.playerLevelController.GainXp(5);
        recorder.OnCurrencyLoot(CurrencyType.Gold, 1);
        recorder.ResumeRecording();
        hub.playerLevelController.GainXp(5);

        Assert.Null(recorder.GetRecord());
        var record = recorder.EndRecording()!;
        hub.playerLevelController.GainXp(5);
        Assert.Same(record, recorder.GetRecord());
        Assert.Equal(15, record.collectedPlayerXp);
        Assert.Equal(1, record.collectedItems[ItemRank.Epic]);
        Assert.Equal(8, record.collectedCurrency[CurrencyType.Gold]);
    }

    [Fact]
    public void Recording_that_ended_while_paused_does_not_affect_the_next_one()
    {
        var recorder = TestGame.Start().Object.Add<CollectionRecorder>();
        recorder.StartRecording();
        recorder.PauseRecording();
        recorder.EndRecording();
        Log.Clear();
        recorder.StartRecording();
        recorder.PauseRecording();
        Assert.Empty(Log.Entries);
    }

    [Theory]
    [InlineData(PowerUpType.GainGold, CurrencyType.Gold)]
    [InlineData(PowerUpType.ForgingDust, CurrencyType.ForgingDust)]
    public void Currency_from_power_ups_is_recorded_with_the_amount_received(PowerUpType type, CurrencyType currency)
    {
        var hero = GameModes.CreateHero(level: 60);
        hero.Object.Layer = Layer.Player;
        var hub = ST.GameplayManager;
        long before = ST.CurrencyManager.GetAmount(currency);
        hub.collectionRecorder.StartRecording();
        hub.SpawnPowerUpPickUp(hero.Transform.Position, type, 100);
        TestInput.WaitUntil(() => ST.CurrencyManager.GetAmount(currency) > before);
        Assert.Equal(ST.CurrencyManager.GetAmount(currency) - before, hub.collectionRecorder.EndRecording()!.collectedCurrency[currency]);
    }

    private static ItemDropController Drop(ItemDropType type, ItemRank rank)
    {
        var drop = SceneObject.Create("Drop").Add<ItemDropController>();
        drop.dropType = type;
        drop.itemGrade = rank;
        drop.currencyType = CurrencyType.Gold;
        drop.currencyAmount = 7;
        return drop;
    }
}
