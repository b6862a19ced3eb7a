using System.Numerics;
using Indicator = Game.AffixIndicatorController;

namespace Game;

// The recurring hazards. Each of them first shows a danger zone near the hero.
public partial class AffixController
{
    /// <summary>Height of danger zones and hazards above the ground or the hero's feet.</summary>
    private const float Lift = 0.2f;

    private const float MaxGroundDistance = 12;

    // Damage as a percentage of the hero's maximum health.
    private const float SawDamage = 75, CloudDamage = 20, ShadeDamage = 10_000, SpikeDamage = 75, LightningDamage = 75, BeamDamage = 70;

    // Rate at which clouds approach their goal, as a fraction of the remaining distance per second: factor for the hero's speed, minimum and maximum.
    private const float CloudPerSpeed = 0.026f, MinCloudPace = 0.1f, MaxCloudPace = 0.91f;

    /// <summary>Factor for the speed of the first cloud, which moves to where the hero is heading.</summary>
    private const float FirstCloudFactor = 1.37f;

    private const float CloudDistance = 6;

    /// <summary>Rate at which the shade approaches the hero, as a fraction of the remaining distance per second.</summary>
    private const float ShadeSpeed = 0.3f;

    /// <summary>Distance from the hero below which the shade shows an exclamation mark.</summary>
    private const float ShadeWarningDistance = 7;

    private const float LightningRadius = 3, LightningWarning = 1.25f;

    private const int BeamsInRow = 8;
    private const float BeamLength = 50, BeamStep = 5.75f, BeamWarning = 3.5f, SecondRowDelay = 1.75f;

    /// <summary>Clouds of the latest wave.</summary>
    private readonly List<FlamethrowerController> clouds = [];

    private ShadeOfVengeanceController? shade;

    private static Vector3 HeroPosition => Hub.player.Transform.Position + Vector3.UnitY * Lift;

    /// <summary>Position on the ground below the hero. While he climbs or jumps, danger zones at his own height would be in the air or inside a wall.</summary>
    private static Vector3 GroundPosition =>
        Physics.RayCast(HeroPosition, -Vector3.UnitY, out var ground, MaxGroundDistance, ST.sightBlockMask, triggers: false)
            ? ground.Point + Vector3.UnitY * Lift
            : HeroPosition;

    private void SendSawBlades()
    {
        var (position, forward, right) = (GroundPosition, Hub.player.Transform.Forward * 8, Hub.player.Transform.Right * 8);
        foreach (var from in (ReadOnlySpan<Vector3>)[
            position - right - forward, position - right + forward, position + right - forward, position + right + forward])
        {
            var rotation = Rotations.Look(position - from);
            SetIndicatorLine(Indicator.GetGenericLineIndicator(from, rotation, 2, 5, 1) with { fadeOutBySizeLength = false, fadeOutBySizeWidth = true });
            DelayedAction(1, () => SendSawBlade(from, rotation));
        }
    }

    private void SendSawBlade(Vector3 from, Quaternion rotation)
    {
        const float distance = 40, speed = 8, seconds = distance / speed;
        var blade = SpawnAffixObject("SawBlade", from);
        blade.Transform.Rotation = rotation;
        var touch = blade.Get<TouchTriggerer>()!;
        touch.OnTouchTriggered += actor => HurtIfHero(actor, SawDamage);
        blade.Transform.TweenPosition(from + blade.Transform.Forward * distance, seconds).Ease(Ease.Linear);
        DelayedAction(seconds, () =>
        {
            touch.isDisabled = true;
            DeleteAffixObject(blade, animated: true);
        });
    }

    private void StartClouds()
    {
        Repeat(first: 6.5f, delayedFirst: 18, interval: 13, SendClouds);
        OnAffixesUpdate += SteerClouds;
        UndoAtReset(() =>
        {
            OnAffixesUpdate -= SteerClouds;
            clouds.Clear();
        });
    }

    private void SendClouds()
    {
        clouds.Clear();
        var (position, forward, right) = (GroundPosition, Hub.player.Transform.Forward * 7, Hub.player.Transform.Right * 7);
        foreach (var at in (ReadOnlySpan<Vector3>)[position + forward, position - forward - right, position - forward + right])
        {
            SetIndicatorCircle(Indicator.GetGenericCircleIndicator(at, 3, 1.85f));
            DelayedAction(1.5f, () => SendCloud(at));
        }
    }

    private void SendCloud(Vector3 at)
    {
        var cloud = SpawnAffixObject("ChokingClouds", at).Get<FlamethrowerController>()!;
        cloud.triggerInterval = 0.35f;
        cloud.OnTriggersStay += (other, _) =>
        {
            if (ReferenceEquals(other.Object, Hub.player.Object))
                PlayerTakeDamage(CloudDamage, nameof(SendCloud));
        };
        clouds.Add(cloud);
        DelayedAction(8, () =>
        {
            cloud.disabled = true;
            DeleteAffixObject(cloud.Object, animated: true);
        });
    }

    /// <summary>Moves the clouds toward the hero and keeps them apart. The first one moves to where he is heading.</summary>
    private void SteerClouds()
    {
        if (clouds.Count == 0 || !Hub.player.Alive() || !Hub.player.CanOperate)
            return;
        var velocity = Hub.player.rb!.Velocity;
        float pace = Math.Clamp(velocity.Length() * CloudPerSpeed, MinCloudPace, MaxCloudPace);
        for (int i = 0; i < clouds.Count; i++)
        {
            if (!clouds[i].Alive())
                continue;
            var position = clouds[i].Transform.Position;
            var goal = HeroPosition + (i == 0 ? velocity * pace : default);
            foreach (var other in clouds)
                if (other.Alive() && !ReferenceEquals(other, clouds[i]) && (position - other.Transform.Position).Flat() is var apart
                    && apart.Length() is < CloudDistance and var distance)
                    goal += apart.Unit() * (CloudDistance - distance);
            float rate = i == 0 ? pace * FirstCloudFactor : pace;
            clouds[i].Transform.Position = position + (goal - position).Flat() * Maths.Clamp01(rate * Time.Step);
        }
    }

    private void StartShade()
    {
        DelayedAction(initialAppearDelayed ? 12 : 4, () =>
        {
            var direction = Rng.OnCircle() * Rng.Between(5, 15);
            var at = GroundPosition + new Vector3(direction.X, 0, direction.Y);
            SetIndicatorCircle(Indicator.GetGenericCircleIndicator(at, 1.5f, 1.5f));
            DelayedAction(1.5f, () =>
            {
                shade = SpawnAffixObject("ShadeOfVengeance", at).Get<ShadeOfVengeanceController>()!;
                shade.touchTriggerer.OnTouchTriggered += static actor => HurtIfHero(actor, ShadeDamage, nameof(SteerShade));
            });
        });
        OnAffixesUpdate += SteerShade;
        UndoAtReset(() =>
        {
            OnAffixesUpdate -= SteerShade;
            shade = null;
        });
    }

    private void SteerShade()
    {
        if (!shade.Alive() || !Hub.player.Alive() || !Hub.player.CanOperate)
            return;
        var toHero = HeroPosition - shade.Transform.Position;
        float share = Maths.Clamp01(ShadeSpeed * Time.Step);
        shade.Transform.SetPose(shade.Transform.Position + toHero * share, Rotations.Look(toHero));
        shade.exclamationMark.Active = toHero.Length() * (1 - share) < ShadeWarningDistance;
    }

    private void RaiseSpikes()
    {
        RaiseSpikes(6);
        DelayedAction(3, () => RaiseSpikes(10));
    }

    private void RaiseSpikes(float radius)
    {
        const int spikeCount = 8;
        const float spikeRadius = 2.55f;
        var position = GroundPosition;
        for (int i = 0; i < spikeCount; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / spikeCount);
            var at = position + new Vector3(cos, 0, sin) * radius;
            // Beyond the edge of an arena, the spikes would stand in the air.
            if (!Physics.CheckSphere(at, spikeRadius, ST.sightBlockMask, triggers: false))
                continue;
            SetIndicatorCircle(Indicator.GetGenericCircleIndicator(at, spikeRadius, 2) with { border = true });
            DelayedAction(2, () => SpawnTrap("Spike", at, rotation: null, 0.085f, 5, () => DelayedAction(0.1f, static () => PlayerTakeDamage(SpikeDamage))));
        }
    }

    private void SendLightning()
    {
        Strike();
        for (int i = 1; i < 4; i++)
            DelayedAction(i, Strike);

        void Strike()
        {
            // Aim at where the hero will be if he keeps running.
            var velocity = Hub.player.rb!.Velocity;
            var at = GroundPosition + (Hub.player.isGrounded ? velocity : velocity.Flat()) * LightningWarning;
            SetIndicatorCircle(Indicator.GetGenericCircleIndicator(at, LightningRadius, LightningWarning) with { border = true });
            DelayedAction(LightningWarning, () =>
            {
                var bolt = SpawnAffixObject("LightningStrike", at);
                if (Vector3.Distance(HeroPosition, at) < LightningRadius)
                    PlayerTakeDamage(LightningDamage);
                DelayedAction(1.5f, () => DeleteAffixObject(bolt, animated: false));
            });
        }
    }

    /// <summary>Sends two rows of beams. The second row comes from the other side and fills the gaps in the first.</summary>
    private void SendBeams()
    {
        var (position, forward, right) = (GroundPosition, Hub.player.Transform.Forward, Hub.player.Transform.Right);
        for (int i = 0; i < BeamsInRow; i++)
        {
            var middle = position + forward * (BeamStep * (i - (BeamsInRow / 2)));
            DelayedAction(i * 0.1f, () => WarnOfBeam(middle, right, 0));
            DelayedAction(SecondRowDelay + i * 0.1f, () => WarnOfBeam(middle + forward * (BeamStep / 2), -right, BeamWarning - SecondRowDelay));
        }

        void WarnOfBeam(Vector3 middle, Vector3 direction, float waitsFor)
        {
            var line = Indicator.GetGenericLineIndicator(middle - direction * (BeamLength / 2), Rotations.Look(direction), 2.25f, BeamLength, BeamWarning);
            SetIndicatorLine(line with { fadeInByAlpha = false, waitsFor = waitsFor });
            DelayedAction(BeamWarning, () => SpawnTrap("BeamsOfDoom", middle, Rotations.Look(forward), 0.05f, 1, static () => PlayerTakeDamage(BeamDamage)));
        }
    }

    /// <summary>
    /// Spawns a trap that can be triggered only once, and only for a moment. Any actor that touches it triggers it, but only the hero is hurt.
    /// </summary>
    private void SpawnTrap(string name, Vector3 at, Quaternion? rotation, float openSeconds, float lifetime, Action onHeroTouched)
    {
        var trap = SpawnAffixObject(name, at);
        if (rotation is { } value)
            trap.Transform.Rotation = value;
        var touch = trap.Get<TouchTriggerer>()!;
        touch.disableAfterTrigger = true;
        touch.OnTouchTriggered += actor =>
        {
            if (actor.team == CharacterTeam.Player)
                onHeroTouched();
        };
        DelayedAction(openSeconds, () => touch.isDisabled = true);
        DelayedAction(lifetime, () => DeleteAffixObject(trap, animated: false));
    }

    private static void HurtIfHero(QVActor actor, float percent, string attackName = nameof(PlayerTakeDamage))
    {
        if (actor.team == CharacterTeam.Player)
            PlayerTakeDamage(percent, attackName);
    }
}
