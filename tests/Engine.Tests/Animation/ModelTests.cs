namespace Engine.Tests;

public class ModelTests
{
    [Theory]
    [InlineData("""<Color name="woodd" value="#ff0000"/>""", "No shape uses the color `woodd`. Did you mean `wood`?")]
    [InlineData("""<Bone name="Root"><Ball at="0 0 0" r="1" color="woodd"/></Bone>""", "Unknown color `woodd`. Did you mean `wood`?")]
    [InlineData("""<Color name="wood" value="#ff0000"/>""", null)]
    [InlineData("""<Bone name="Root"><Ball at="1 0 0" r="1" both="yes" colr="wood"/></Bone>""", "Ball has no attribute `colr`. Did you mean `color`?")]
    [InlineData("""<Bone name="Root"><Limb from="0 0 0" to="0 1 0" r="1" turn="0 90 0"/></Bone>""", "Limb has no attribute `turn`.")]
    [InlineData("""<Bone name="Root" sise="2"/>""", "Bone has no attribute `sise`. Did you mean `size`?")]
    [InlineData("""<Bone name="Root"><Ball at="1 0 0" r="1" both="twice"/></Bone>""", "`both` can't be \"twice\": Expected true or false.")]
    public void Mistakes_are_reported_once_with_file_and_line(string change, string? expected)
    {
        Log.Clear();
        Models.Add("RedBarrel", $"<Model base=\"Barrel\">\n{change}</Model>");
        Assert.Equal(expected is null ? [] : [$"RedBarrel.xml:2: {expected}"], Log.Entries.Select(e => e.Text));
    }

    [Theory]
    [InlineData("yes")]
    [InlineData("true")]
    public void Both_mirrors_a_shape(string word)
    {
        var model = Models.Add("Pair", $"""<Model><Bone name="Root" at="0 0 0"><Ball at="2 0 0" r="1" both="{word}"/></Bone></Model>""");
        Assert.Equal(0, model.Bounds.Center.X, 3);
    }
}
