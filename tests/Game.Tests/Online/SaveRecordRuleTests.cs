namespace Game.Tests;

public class SaveRecordRuleTests
{
    [Fact]
    public void Proving_grounds_keep_separate_records_for_heroic_mode()
    {
        var data = new ProvingGroundsData();
        data.SetHeroicMode(false);
        data.highestWave = 12;
        data.SetHeroicMode(true);
        data.highestWave = 3;
        Assert.Equal(3, data.highestWave.Value);
        data.SetHeroicMode(false);
        Assert.Equal(12, data.highestWave.Value);
    }

    [Fact]
    public void Mount_that_is_unlocked_twice_keeps_its_progress()
    {
        TestGame.Start();
        var mounts = ST.SaveManager.playerProgressData.mountData;
        int unlocked = 0;
        mounts.OnMountUnlocked += () => unlocked++;

        mounts.UnlockMount(MountType.Goat, 1, ItemRank.Rare);
        mounts.ProgressMountLevel(MountType.Goat, 4);
        mounts.ProgressMountRank(MountType.Goat, ItemRank.Epic);
        mounts.UnlockMount(MountType.Goat, 1, ItemRank.Basic);
        mounts.ProgressMountLevel(MountType.RedCrab, 4);

        var goat = mounts.GetMountData(MountType.Goat)!;
        Assert.Equal((5, ItemRank.Epic), (goat.level.Value, goat.rank.Value));
        Assert.Equal(2, unlocked);
        Assert.False(mounts.IsMountUnlocked(MountType.RedCrab));
    }
}
