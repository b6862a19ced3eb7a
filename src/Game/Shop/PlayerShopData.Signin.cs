namespace Game;

public partial class PlayerShopData
{
    public partial class SigninTrackers
    {
        /// <summary>Starts a new period for each tracker whose period is over.</summary>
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

            /// <summary>Starts a new period today. The premium column has to be bought again for each period.</summary>
            public void ResetPeriod()
            {
                periodStartDate = Today;
                claimedDaysFree.Clear();
                claimedDaysPremium.Clear();
                claimedBonus.Clear();
                isPremium = false;
            }

            /// <summary>
            /// Moves the start of a period to today if it is in the future because the clock was wrong. A claim on its first day then counts for today.
            /// </summary>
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
            /// Returns the tracker to continue with after a wrong clock has been corrected. This is the tracker from before the error, and
            /// <paramref name="other"/> has replaced it since. The old one continues, unless its period is over or the player has claimed more days in the
            /// new one. A claim in the new one that was made today, or on a date that is still to come, counts for today.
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

            /// <summary>Marks a day as claimed. A premium claim includes the free reward.</summary>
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
                var remaining = start.AddDays(intervalDays) - ZavikTimeManager.ServerTime;
                return remaining > TimeSpan.Zero ? remaining : TimeSpan.Zero;
            }

            /// <param name="days">Number of claimed days that the bonus requires.</param>
            public bool IsBonusDue(int days) => days <= claimedDaysFree.Count && !claimedBonus.Contains(days);

            public bool AnyRewardAvailable() => AnyRewardAvailable(Today);

            public bool AnyRewardAvailable(DateTime day) =>
                !claimedDaysFree.Contains(day) || (isPremium && !claimedDaysPremium.Contains(day)) || bonuses.Keys.Any(IsBonusDue);
        }
    }
}
