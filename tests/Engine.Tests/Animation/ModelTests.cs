namespace Engine.Tests;

public class ModelTests
{
    [Theory]
    [InlineData("""<Color name="woodd" value="#ff0000"/>""", "No shape uses the color `woodd`. Did you mean `wood`?")]
    [InlineData("""<Bone name="Root"><Ball at="0 0 0" r="1" color="woodd"/></Bone>""", "Unknown color `woodd`. Did you mean `wood`?")]
    [InlineData("""<Color name="wood" value="#ff0000"/>""", null)]
    public void Unknown_color_is_reported_with_file_and_line(string change, string? expected)
    {
        Log.Clear();
        Models.Add("RedBarrel", $"<Model base=\"Barrel\">\n{change}</Model>");
        Assert.Equal(expected is null ? [] : [$"RedBarrel.xml:2: {expected}"], Log.Entries.Select(e => e.Text));
    }
}
