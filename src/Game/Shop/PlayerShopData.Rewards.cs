namespace Game;

public partial class PlayerShopData
{
    public partial class HeroPass
    {
        [NotBuilt]
        public bool AnyRewardAvailable()
        {
            NotBuilt.Report();
            return false;
        }
    }

    public partial class GrowthFund
    {
        [NotBuilt]
        public bool AnyRewardAvailable()
        {
            NotBuilt.Report();
            return false;
        }
    }
}
