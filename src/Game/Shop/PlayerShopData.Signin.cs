namespace Game;

public partial class PlayerShopData
{
    public partial class SigninTrackers
    {
        /// <summary>Begins the period of every tracker that is due.</summary>
        public void ShouldResetAnyTracker()
        {
            weekly.ShouldResetPeriod();
            monthly.ShouldResetPeriod();
        }

        public partial class SigninTrackerData
        {
            private static DateTime Today => ZavikTimeManager.ServerTime.Date;

            public void ShouldResetPeriod()
            {
                if (periodStartDate == DateTime.MinValue || (Today - periodStartDate).Days >= intervalDays)
                    ResetPeriod();
            }

            /// <summary>Begins a period today. A bought column ends with its period.</summary>
            public void ResetPeriod()
            {
                periodStartDate = Today;
                claimedDaysFree.Clear();
                claimedDaysPremium.Clear();
                claimedBonus.Clear();
                isPremium = false;
            }

            /// <summary>A period that has begun after today, while the clock was wrong, has its first day today.</summary>
            public void LeaveFuture()
            {
                if (periodStartDate <= Today)
                    return;
                claimedDaysFree = FirstDayOf(claimedDaysFree);
                claimedDaysPremium = FirstDayOf(claimedDaysPremium);
                periodStartDate = Today;

                List<DateTime> FirstDayOf(List<DateTime> days) => days.Contains(periodStartDate) ? [Today] : [];
            }

            /// <summary>Goes on with a period if one that began later has ended it too early; a day that was claimed meanwhile is today.</summary>
            public SigninTrackerData GoOnFrom(SigninTrackerData later, DateTime today)
            {
                if (later.periodStartDate == periodStartDate || (today - periodStartDate).Days >= intervalDays)
                    return later;
                isPremium |= later.isPremium;
                if (later.claimedDaysFree.Count > 0)
                    ClaimDay(today, later.claimedDaysPremium.Count > 0);
                return this;
            }

            /// <summary>Claims the free reward of a day too when the bought one is claimed.</summary>
            public void ClaimDay(DateTime day, bool premium)
            {
                if (premium && !claimedDaysPremium.Contains(day))
                    claimedDaysPremium.Add(day);
                if (!claimedDaysFree.Contains(day))
                    claimedDaysFree.Add(day);
            }

            public TimeSpan GetTimeRemaining()
            {
                var start = periodStartDate == DateTime.MinValue ? Today : periodStartDate;
                var left = start.AddDays(intervalDays) - ZavikTimeManager.ServerTime;
                return left > TimeSpan.Zero ? left : TimeSpan.Zero;
            }

            /// <param name="days">That earn it.</param>
            public bool IsBonusDue(int days) => days <= claimedDaysFree.Count && !claimedBonus.Contains(days);

            public bool AnyRewardAvailable() =>
                !claimedDaysFree.Contains(Today) || (isPremium && !claimedDaysPremium.Contains(Today)) || bonuses.Keys.Any(IsBonusDue);
        }
    }
}
