namespace Game;

/// <summary>The body of a pet or minion: it stands at the hero's side and cannot be struck.</summary>
public sealed class Companion : QVActor
{
    protected override void Created()
    {
        _team = CharacterTeam.PlayerAlly;
        base.Created();
    }
}
