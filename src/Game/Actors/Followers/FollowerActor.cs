namespace Game;

/// <summary>The actor component of a follower.</summary>
public sealed class FollowerActor : QVActor
{
    protected override void Created()
    {
        _team = CharacterTeam.PlayerAlly;
        base.Created();
    }
}
