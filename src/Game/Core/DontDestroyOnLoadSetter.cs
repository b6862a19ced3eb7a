namespace Game;

/// <summary>Keeps its object when another scene is loaded.</summary>
public class DontDestroyOnLoadSetter : Component
{
    protected override void Created() => Object.SurvivesSceneLoads = true;
}
