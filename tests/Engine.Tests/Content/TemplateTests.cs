using System.Numerics;

namespace Engine.Tests;

public sealed class Lantern : Component
{
    public float brightness = 1;
    public Vector3 offset;
    public Layer shinesOn;
    public List<int> steps = [];
    public OrderedDictionary<Layer, float> ranges = [];
    public Flame flame = null!;
    public SceneObject? spare;
    public SceneObject? next;
    public List<Flame> sparks = [];

    [NotAuthored] public int created;

    protected override void Created() => created++;
}

public sealed class Flame : Component
{
    public string color = "red";
}

public class TemplateTests
{
    public TemplateTests()
    {
        GameLoop.Reset();
        Log.Clear();
        Templates.Reload();
        Authoring.Register(typeof(Lantern).Assembly);
    }

    [Fact]
    public void Instance_has_the_fields_and_references_that_its_template_sets()
    {
        Templates.Add("lamps.xml", """
            <Templates>
              <Object key="Torch"><Flame color="blue"/><Object name="Stick"/></Object>
              <Object key="Lamp" layer="Obstacle" position="1 2 3">
                <Lantern brightness="2.5" offset="0 1 0" shinesOn="Enemy" steps="3, 1" spare="@Torch" next="Post/Top">
                  <ranges><entry key="Player" value="4"/><entry key="Enemy" value="2"/></ranges>
                </Lantern>
                <Torch name="Flame" color="green"><At path="Stick" tag="Wood"/></Torch>
                <Object name="Post"><Object name="Top"/></Object>
                <Object name="Sparks"><Torch/><Torch/></Object>
              </Object>
            </Templates>
            """);

        var template = Templates.Get("Lamp")!;
        var copy = template.Instantiate();
        var lantern = copy.Get<Lantern>()!;

        Assert.Empty(Log.Entries);
        Assert.Equal((0, 1), (template.Get<Lantern>()!.created, lantern.created));
        Assert.Equal((2.5f, Vector3.UnitY, Layer.Enemy), (lantern.brightness, lantern.offset, lantern.shinesOn));
        Assert.Equal([3, 1], lantern.steps);
        Assert.Equal([Layer.Player, Layer.Enemy], lantern.ranges.Keys);
        Assert.Equal("green", lantern.flame.color);
        Assert.Same(copy.Find("Flame"), lantern.flame.Object);
        Assert.Equal("Wood", copy.Find("Flame/Stick")!.Tag);
        Assert.Same(Templates.Get("Torch"), lantern.spare);
        Assert.Same(copy.Find("Post/Top"), lantern.next);
        Assert.Equal(2, lantern.sparks.Count);
        Assert.Equal(new Vector3(1, 2, 3), copy.Transform.Position);
        Assert.Equal(Layer.Obstacle, copy.Find("Post/Top")!.Layer);
    }

    [Theory]
    [InlineData("<Lantern brightnes='2'><Flame/></Lantern>", "a.xml:1: There is no field `brightnes` in Lantern. Did you mean `brightness`?")]
    [InlineData("<Object>\n<Lanten/></Object>", "a.xml:2: `Lanten` is neither a component nor a template. Did you mean `Lantern`?")]
    [InlineData(
        "<Object><Flame/><Object name='flame'><Flame/></Object><Lantern shinesOn='Enmy'/></Object>",
        "a.xml:1: `shinesOn` can't be \"Enmy\": There is no Layer \"Enmy\". Did you mean `Enemy`?")]
    [InlineData("<Object><Lantern/></Object>", "a.xml: `flame` is missing. Add a Flame with this name inside a, or set this field of its Lantern.")]
    [InlineData("<Object><Lantern>", "a.xml:1: ")]
    [InlineData("<Object>\n<Object active='on'/></Object>", "a.xml:2: \"on\": Expected true or false.")]
    [InlineData("<Object layer='Enmy'/>", "a.xml:1: \"Enmy\": There is no Layer \"Enmy\". Did you mean `Enemy`?")]
    [InlineData("<Image icon='Swrod:gold'/>", "a.xml:1: There is no icon \"Swrod\". Did you mean `Sword`?")]
    [InlineData("<Image icon='Sword:golden'/>", "a.xml:1: The theme has no shade \"golden\". Did you mean `gold`?")]
    [InlineData("<Rect>\n<Button normal='panel:Gren'/></Rect>", "a.xml:2: The theme has no panel \"Gren\". Did you mean `Green`?")]
    public void Errors_name_file_and_line_and_suggest_the_right_name(string xml, string expected)
    {
        Templates.Add("a.xml", xml);
        Templates.Get("a");
        Assert.Contains(Log.Entries, e => e.Text.StartsWith(expected, StringComparison.Ordinal));
    }

    [Theory]
    [InlineData("yes", true)]
    [InlineData("true", true)]
    [InlineData("no", false)]
    public void Active_accepts_the_same_words_as_other_switches(string word, bool expected)
    {
        Templates.Add("a.xml", $"<Object><Object name='Lid' active='{word}'/></Object>");
        Assert.Equal(expected, Templates.Get("a")!.Find("Lid")!.Active);
    }

    [Fact]
    public async Task Loads_complete_in_order_and_not_before_the_next_frame()
    {
        Templates.Add("b.xml", "<Object/>");
        var order = new List<string>();
        var first = Loader.Instance("b");
        var missing = Loader.Template("nothing");
        first.Completed += _ => order.Add("first");
        missing.Completed += _ => order.Add("missing");
        Assert.Equal(LoadStatus.Running, first.Status);

        GameLoop.Step(0);

        Assert.Equal(["first", "missing"], order);
        Assert.Equal(LoadStatus.Failed, missing.Status);
        var instance = await first;
        first.Release();
        GameLoop.Step(0);
        Assert.False(instance.Alive());
    }
}
