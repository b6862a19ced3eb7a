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
            /// Corrects a period that starts in the future because the clock was wrong: it starts today instead. If its first day has been claimed, today
            /// counts as claimed.
            /// </summary>
            public void CorrectFutureStart()
            {
                if (periodStartDate <= Today)
                    return;
                claimedDaysFree = FirstDayOf(claimedDaysFree);
                claimedDaysPremium = FirstDayOf(claimedDaysPremium);
                periodStartDate = Today;

                List<DateTime> FirstDayOf(List<DateTime> days) => days.Contains(periodStartDate) ? [Today] : [];
            }

            /// <summary>
            /// Returns the tracker to keep after a wrong clock has been corrected: this tracker, which was saved before the error, or
            /// <paramref name="current"/>, which was saved after it. Returns <paramref name="current"/> if both are for the same period, if this tracker's
            /// period is over, or if the player has claimed more days in <paramref name="current"/>. Otherwise returns this tracker. Today then counts
            /// as claimed if <paramref name="current"/> contains a claim for today or a later date.
            /// </summary>
            public SigninTrackerData ChooseTracker(SigninTrackerData current, DateTime today)
            {
                if (current.periodStartDate == periodStartDate || IsOver(today))
                    return current;
                isPremium = current.isPremium |= isPremium;
                if (current.IsRunning(today) && current.claimedDaysFree.Count > claimedDaysFree.Count)
                    return current;
                if (current.claimedDaysFree.Exists(day => day >= today))
                    ClaimDay(today, current.claimedDaysPremium.Count > 0);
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
