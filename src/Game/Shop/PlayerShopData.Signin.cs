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
                if (periodStartDate == DateTime.MinValue || IsOver(Today))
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

            /// <summary>
            /// Goes on with a period if another has ended it too early, unless that one has come further; a day that was claimed meanwhile is today. It may
            /// have begun after today, if the clock was put right a few days too early.
            /// </summary>
            public SigninTrackerData GoOnFrom(SigninTrackerData other, DateTime today)
            {
                if (other.periodStartDate == periodStartDate || IsOver(today))
                    return other;
                isPremium = other.isPremium |= isPremium;
                if (other.IsRunning(today) && other.claimedDaysFree.Count > claimedDaysFree.Count)
                    return other;
                if (other.claimedDaysFree.Exists(day => day >= today))
                    ClaimDay(today, other.claimedDaysPremium.Count > 0);
                return this;
            }

            private bool IsOver(DateTime today) => (today - periodStartDate).Days >= intervalDays;

            private bool IsRunning(DateTime today) => periodStartDate <= today && !IsOver(today);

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

            public bool AnyRewardAvailable() => AnyRewardAvailable(Today);

            public bool AnyRewardAvailable(DateTime day) =>
                !claimedDaysFree.Contains(day) || (isPremium && !claimedDaysPremium.Contains(day)) || bonuses.Keys.Any(IsBonusDue);
        }
    }
}
