using System.Numerics;
using Indicator = Game.AffixIndicatorController;

namespace Game;

/// <summary>The hazards: each warns on the ground around the hero, strikes, and goes.</summary>
public partial class AffixController
{
    /// <summary>Above the hero's feet.</summary>
    private const float Lift = 0.2f;

    private const float DeepestFall = 12;

    private const float SawDamage = 75, CloudDamage = 20, ShadeDamage = 10_000, SpikeDamage = 75, LightningDamage = 75, BeamDamage = 70;

    // Clouds: how fast they follow grows with the hero's speed, within these bounds.
    private const float CloudPerSpeed = 0.026f, SlowestCloud = 0.1f, FastestCloud = 0.91f;

    /// <summary>The first cloud hurries ahead of the hero.</summary>
    private const float FirstCloudHurry = 1.37f;

    private const float CloudDistance = 6;

    private const float ShadeSpeed = 0.3f;

    /// <summary>From here on the shade shows that it is near.</summary>
    private const float ShadeNear = 7;

    private const float LightningRadius = 3, LightningWarning = 1.25f;

    private const int BeamsInRow = 8;
    private const float BeamLength = 50, BeamStep = 5.75f, BeamWarning = 3.5f, SecondRowDelay = 1.75f;

    /// <summary>Those of the last wave; older ones drift no more.</summary>
    private readonly List<FlamethrowerController> clouds = [];

    private ShadeOfVengeanceController? shade;

    private static Vector3 HeroPlace => Hub.player.Transform.Position + Vector3.UnitY * Lift;

    /// <summary>The ground below him, also while he climbs or leaps: marks in the air would lie beside what they warn of, or within the wall.</summary>
    private static Vector3 GroundPlace =>
        Physics.RayCast(HeroPlace, -Vector3.UnitY, out var ground, DeepestFall, ST.sightBlockMask, triggers: false)
            ? ground.Point + Vector3.UnitY * Lift
            : HeroPlace;

    private void SendSawBlades()
    {
        var (place, ahead, right) = (GroundPlace, Hub.player.Transform.Forward * 8, Hub.player.Transform.Right * 8);
        foreach (var from in (ReadOnlySpan<Vector3>)[place - right - ahead, place - right + ahead, place + right - ahead, place + right + ahead])
        {
            var turn = Rotations.Look(place - from);
            SetIndicatorLine(Indicator.GetGenericLineIndicator(from, turn, 2, 5, 1) with { fadeOutBySizeLength = false, fadeOutBySizeWidth = true });
            DelayedAction(1, () => SendSawBlade(from, turn));
        }
    }

    private void SendSawBlade(Vector3 from, Quaternion turn)
    {
        const float way = 40, speed = 8, life = way / speed;
        var blade = SpawnAffixObject("SawBlade", from);
        blade.Transform.Rotation = turn;
        var touch = blade.Get<TouchTriggerer>()!;
        touch.OnTouchTriggered += actor => HurtIfHero(actor, SawDamage);
        blade.Transform.TweenPosition(from + blade.Transform.Forward * way, life).Ease(Ease.Linear);
        DelayedAction(life, () =>
        {
            touch.isDisabled = true;
            DeleteAffixObject(blade, true);
        });
    }

    private void StartClouds()
    {
        Repeat(6.5f, 18, 13, SendClouds);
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
        var (place, ahead, right) = (GroundPlace, Hub.player.Transform.Forward * 7, Hub.player.Transform.Right * 7);
        foreach (var at in (ReadOnlySpan<Vector3>)[place + ahead, place - ahead - right, place - ahead + right])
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
            DeleteAffixObject(cloud.Object, true);
        });
    }

    /// <summary>The first cloud aims at where the hero will be, the others at him, and they keep apart.</summary>
    private void SteerClouds()
    {
        if (clouds.Count == 0 || !Hub.player.Alive() || !Hub.player.CanOperate)
            return;
        var velocity = Hub.player.rb!.Velocity;
        float pace = Math.Clamp(velocity.Length() * CloudPerSpeed, SlowestCloud, FastestCloud);
        for (int i = 0; i < clouds.Count; i++)
        {
            if (!clouds[i].Alive())
                continue;
            var place = clouds[i].Transform.Position;
            var goal = HeroPlace + (i == 0 ? velocity * pace : default);
            foreach (var other in clouds)
                if (other.Alive() && !ReferenceEquals(other, clouds[i]) && (place - other.Transform.Position).Flat() is var apart
                    && apart.Length() is < CloudDistance and var distance)
                    goal += apart.Unit() * (CloudDistance - distance);
            float rate = i == 0 ? pace * FirstCloudHurry : pace;
            clouds[i].Transform.Position = place + (goal - place).Flat() * Maths.Clamp01(rate * Time.Step);
        }
    }

    private void StartShade()
    {
        DelayedAction(initialAppearDelayed ? 12 : 4, () =>
        {
            var direction = Rng.OnCircle() * Rng.Between(5, 15);
            var at = GroundPlace + new Vector3(direction.X, 0, direction.Y);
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
        var way = HeroPlace - shade.Transform.Position;
        float share = Maths.Clamp01(ShadeSpeed * Time.Step);
        shade.Transform.SetPose(shade.Transform.Position + way * share, Rotations.Look(way));
        shade.exclamationMark.Active = way.Length() * (1 - share) < ShadeNear;
    }

    private void RaiseSpikes()
    {
        RaiseSpikes(6);
        DelayedAction(3, () => RaiseSpikes(10));
    }

    private void RaiseSpikes(float radius)
    {
        const int count = 8;
        var place = GroundPlace;
        for (int i = 0; i < count; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / count);
            var at = place + new Vector3(cos, 0, sin) * radius;
            SetIndicatorCircle(Indicator.GetGenericCircleIndicator(at, 2.55f, 2) with { border = true });
            DelayedAction(2, () => SpawnTrap("Spike", at, null, 0.085f, 5, () => DelayedAction(0.1f, static () => PlayerTakeDamage(SpikeDamage))));
        }
    }

    private void SendLightning()
    {
        Strike();
        for (int i = 1; i < 4; i++)
            DelayedAction(i, Strike);

        void Strike()
        {
            // Where the hero will be if he runs on.
            var velocity = Hub.player.rb!.Velocity;
            var at = GroundPlace + (Hub.player.isGrounded ? velocity : velocity.Flat()) * LightningWarning;
            SetIndicatorCircle(Indicator.GetGenericCircleIndicator(at, LightningRadius, LightningWarning) with { border = true });
            DelayedAction(LightningWarning, () =>
            {
                var bolt = SpawnAffixObject("LightningStrike", at);
                if (Vector3.Distance(HeroPlace, at) < LightningRadius)
                    PlayerTakeDamage(LightningDamage);
                DelayedAction(1.5f, () => DeleteAffixObject(bolt, false));
            });
        }
    }

    /// <summary>Two rows that close the whole field from both sides; the second fills the gaps of the first.</summary>
    private void SendBeams()
    {
        var (place, ahead, right) = (GroundPlace, Hub.player.Transform.Forward, Hub.player.Transform.Right);
        for (int i = 0; i < BeamsInRow; i++)
        {
            var middle = place + ahead * (BeamStep * (i - (BeamsInRow / 2)));
            DelayedAction(i * 0.1f, () => WarnOfBeam(middle, right, 0));
            DelayedAction(SecondRowDelay + i * 0.1f, () => WarnOfBeam(middle + ahead * (BeamStep / 2), -right, BeamWarning - SecondRowDelay));
        }

        void WarnOfBeam(Vector3 middle, Vector3 direction, float waitsFor)
        {
            var line = Indicator.GetGenericLineIndicator(middle - direction * (BeamLength / 2), Rotations.Look(direction), 2.25f, BeamLength, BeamWarning);
            SetIndicatorLine(line with { fadeInByAlpha = false, waitsFor = waitsFor });
            DelayedAction(BeamWarning, () => SpawnTrap("BeamsOfDoom", middle, Rotations.Look(ahead), 0.05f, 1, static () => PlayerTakeDamage(BeamDamage)));
        }
    }

    /// <summary>Strikes only in the moment in which it appears, and only the first who touches it, whoever that is.</summary>
    private void SpawnTrap(string name, Vector3 at, Quaternion? turn, float openSeconds, float life, Action strikeHero)
    {
        var trap = SpawnAffixObject(name, at);
        if (turn is { } rotation)
            trap.Transform.Rotation = rotation;
        var touch = trap.Get<TouchTriggerer>()!;
        touch.disableAfterTrigger = true;
        touch.OnTouchTriggered += actor =>
        {
            if (actor.team == CharacterTeam.Player)
                strikeHero();
        };
        DelayedAction(openSeconds, () => touch.isDisabled = true);
        DelayedAction(life, () => DeleteAffixObject(trap, false));
    }

    private static void HurtIfHero(QVActor actor, float percent, string blow = nameof(PlayerTakeDamage))
    {
        if (actor.team == CharacterTeam.Player)
            PlayerTakeDamage(percent, blow);
    }
}
