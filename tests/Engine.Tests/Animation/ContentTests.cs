namespace Engine.Tests;

public class ModelContentTests
{
    [Fact]
    public void All_models_load_without_warnings_and_have_clips()
    {
        GameLoop.Reset();
        Log.Clear();
        foreach (string key in Models.Keys)
        {
            var model = Models.Get(key);
            Assert.True(model is { Surfaces.Count: > 0 }, $"{key}: {string.Join("\n", Log.Entries)}");
            Assert.True(model.Bones.Count <= 255, key);
            if (model.Plan.Length == 0)
                continue;
            var animator = SceneObject.Create(key).Add<Animator>();
            animator.Object.Add<Skeleton>().ModelKey = key;
            Assert.True(animator.Clips.Count > 0, key);
        }
        Assert.Empty(Log.Entries);
    }

    [Fact]
    public void Enemies_have_all_animation_states_and_attack_events()
    {
        GameLoop.Reset();
        string[] states = ["Spawn", "Idle", "Walk", "Run", "GetHit", "Die", "Attack_Basic", "Attack_Secondary", "Attack_Special"];
        var plans = ContentFiles.List("models/enemies", ".xml").Select(file => Models.Get(Path.GetFileNameWithoutExtension(file))!.Plan).Distinct();
        foreach (string plan in plans)
            foreach (string state in states)
            {
                var clip = AnimationSet.Get(plan).FindClip(state);
                Assert.True(clip is { Length: > 0.2f }, $"{plan} {state}");
                if (state.StartsWith("Attack"))
                    Assert.Equal([("as", 0.2f), ("ax", 0.5f), ("ae", 0.9f)], clip.Events.Select(e => (e.Text, e.Progress)));
            }
    }

    [Theory]
    [InlineData("BossElderDragon", "Transition_ToFly Transition_ToGround Run_Fly_Forward Fly_Idle MeteorRain Beam FlyMortar Combat_Ground_Stun")]
    [InlineData("BossSwampHound", "Run Attack1 Spawn PoisonSpit Stun")]
    [InlineData("BossMoltenLord", "Channel Casting Roar AttackLeft AttackRight Stun")]
    [InlineData("BossWargoth", "VoidBreath VoidBreath_1 AttackSlowMo_Left AttackSlowMo_Right Shockwave_Left Shockwave_Right VoidDischargeCast VoidDischarge Rampage VoidShieldCast GetHit")]
    [InlineData("BossGravemaw", "Walk Stomp ProjectileAttackCast Attack_Left SeekingProjectileCast AbsorbShieldCast AbsorbShieldBreak")]
    [InlineData("BossRezizozu", "Spell_Cast Attack01")]
    [InlineData("BossZozivoda", "Run attack Attack01 Hit")]
    [InlineData("BossThornvyr", "Walk Jump Cast ThrowSeed PoisonousPollen")]
    [InlineData("BossGlaciron", "GetUp Rampage JumpHitGround RollStart SqueezeStart Throw IdleCombat Run")]
    [InlineData("BossJackOBane", "Emote_Laugh Emote_Applaud Emote_Rude GetHit Walk Run")]
    [InlineData("CharBody", "Idle HeroicLanding Dead GetUp MountSit CartSit Climb_2mt Slide PlayerTeleporting Customization_Idle Running Roll Failed Swim SwimIdle DiveWater Death1 Death2 Death3 Death4 Dance1 Dance2 Dance3 Dance4 Punch Whirlwind Dizzy PistolBulletRain PistolStickyBombsShot DragonBlast")]
    public void Models_have_the_animation_states_that_the_code_uses(string model, string states)
    {
        var animations = AnimationSet.Get(Models.Get(model)!.Plan);
        Assert.Equal([], states.Split(' ').Where(s => animations.Find(s) is null));
        Assert.NotNull(animations.Find("Idle"));
    }
}
