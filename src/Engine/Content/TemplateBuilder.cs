using System.Collections;
using System.Xml.Linq;

namespace Engine;

/// <summary>Builds the object tree that an XML element describes. Mistakes are logged with the file, the line and what was expected.</summary>
internal sealed class TemplateBuilder(string file)
{
    /// <summary>Attributes that are set on an object or its rectangle instead of a component.</summary>
    private static readonly HashSet<string> placement =
    [
        "name", "key", "tag", "layer", "active", "anchor", "anchorMin", "anchorMax", "pivot", "at", "size", "insets", "position", "rotation", "scale",
    ];

    private readonly List<(object Owner, Member Member, XObject At, string Path)> references = [];
    private readonly List<(object Owner, Member Member, IDictionary Map, object Key, XAttribute At)> entries = [];
    private readonly List<Component> newComponents = [];

    /// <param name="announce">Receives the root object before its content is read, so that a template can refer to itself.</param>
    public SceneObject? Build(XElement element, string key, Action<SceneObject>? announce = null)
    {
        var root = MakeObject(element);
        if (root is null)
            return null;
        if (element.Attribute("name") is null)
            root.Name = key;
        announce?.Invoke(root);
        Fill(root, element);
        Finish(root);
        return root;
    }

    /// <summary>Returns the root objects of a scene, in file order.</summary>
    public List<SceneObject> BuildScene(XElement element)
    {
        var roots = new List<SceneObject>();
        foreach (var child in element.Elements())
            if (MakeObject(child) is { } root)
            {
                roots.Add(root);
                Fill(root, child);
                Finish(root);
            }
        return roots;
    }

    private SceneObject? MakeObject(XElement element)
    {
        string kind = element.Name.LocalName;
        if (kind == "Object")
            return new SceneObject(element.Attribute("name")?.Value ?? kind);
        if (Authoring.Components.TryGetValue(kind, out var type))
            // A transform class becomes the transform of the new object. Any other component is added to the object later.
            return new SceneObject(element.Attribute("name")?.Value ?? kind,
                type.IsSubclassOf(typeof(Transform)) ? type : IsUiComponent(type) ? typeof(RectTransform) : null);
        if (Templates.Exists(kind))
            return Templates.Get(kind) is { } template ? Cloner.Copy(template) : null;
        Error(element, $"`{kind}` is neither a component nor a template.{Nearest.Hint(kind, Authoring.Components.Keys.Concat(Templates.Keys))}");
        return null;
    }

    private void Fill(SceneObject o, XElement element)
    {
        string kind = element.Name.LocalName;
        bool isComponent = kind != "Object" && Authoring.Components.TryGetValue(kind, out var type) && !type.IsSubclassOf(typeof(Transform));
        if (isComponent && IsUiComponent(Authoring.Components[kind]))
        {
            FillWidget(o, element);
            return;
        }
        if (isComponent)
        {
            AddComponent(o, element);
            return;
        }
        foreach (var attribute in element.Attributes())
            SetOnObject(o, attribute);
        foreach (var child in element.Elements())
            AddChild(o, child);
    }

    private void AddChild(SceneObject o, XElement child)
    {
        string kind = child.Name.LocalName;
        if (kind == "At")
        {
            string path = child.Attribute("path")?.Value ?? "";
            if (o.Find(path) is { } inner)
            {
                foreach (var attribute in child.Attributes().Where(a => a.Name.LocalName != "path"))
                    SetOnObject(inner, attribute);
                foreach (var grandchild in child.Elements())
                    AddChild(inner, grandchild);
            }
            else
                Error(child, $"There is no object `{path}` in {o.Name}.");
            return;
        }
        if (Authoring.Components.TryGetValue(kind, out var type) && !type.IsSubclassOf(typeof(Transform))
            && !(IsUiComponent(type) && child.Attributes().Any(a => placement.Contains(a.Name.LocalName))))
        {
            AddComponent(o, child);
            return;
        }
        if (MakeObject(child) is not { } created)
            return;
        created.Transform.SetParent(o.Transform, keepWorldPose: false);
        InheritLayer(created, o.Layer);
        Fill(created, child);
    }

    /// <summary>
    /// Fills an object from the element of a UI component that has its own name or position:
    /// <c>&lt;Image name="Icon" icon="Sword" size="80 80"/&gt;</c>. The position is set on the rectangle, everything else on the component.
    /// </summary>
    private void FillWidget(SceneObject o, XElement element)
    {
        var type = Authoring.Components[element.Name.LocalName];
        var component = o.Add(type);
        newComponents.Add(component);
        var members = Authoring.MembersOf(type);
        foreach (var attribute in element.Attributes())
            if (!placement.Contains(attribute.Name.LocalName) && members.ContainsKey(attribute.Name.LocalName))
                Set(component, attribute.Name.LocalName, attribute.Value, attribute);
            else
                SetOnObject(o, attribute);
        foreach (var child in element.Elements())
            if (members.ContainsKey(child.Name.LocalName) && !Authoring.Components.ContainsKey(child.Name.LocalName) && !Templates.Exists(child.Name.LocalName))
                SetFromElement(component, child);
            else
                AddChild(o, child);
    }

    private static bool IsUiComponent(Type type) =>
        type.IsSubclassOf(typeof(Graphic)) || type.IsSubclassOf(typeof(Control)) || type.IsSubclassOf(typeof(LayoutGroup))
        || type == typeof(ScrollView) || type == typeof(Canvas) || type == typeof(AnimatedTitle);

    /// <summary>Applies the parent's layer to objects without a layer.</summary>
    private static void InheritLayer(SceneObject o, Layer layer)
    {
        if (o.Layer != Layer.Default)
            return;
        o.Layer = layer;
        foreach (var child in o.Transform.ChildList)
            InheritLayer(child.Object, layer);
    }

    private void AddComponent(SceneObject o, XElement element)
    {
        var type = Authoring.Components[element.Name.LocalName];
        // An object copied from another template may already have the component. Then only change its fields.
        var component = o.ComponentList.Find(c => c.GetType() == type && !newComponents.Contains(c)) ?? o.Add(type);
        newComponents.Add(component);
        foreach (var attribute in element.Attributes())
            if (attribute.Name.LocalName != "name" || Authoring.MembersOf(type).ContainsKey("name") && type.GetProperty("Name")?.DeclaringType == type)
                Set(component, attribute.Name.LocalName, attribute.Value, attribute);
        foreach (var child in element.Elements())
            SetFromElement(component, child);
    }

    private void SetOnObject(SceneObject o, XAttribute attribute)
    {
        string name = attribute.Name.LocalName, value = attribute.Value;
        switch (name)
        {
            case "name":
                o.Name = value;
                return;
            case "key":
                return;
            case "tag":
                o.Tag = value;
                return;
            case "layer":
                if (Value(typeof(Layer), value, attribute) is Layer layer)
                    o.SetLayerOfTree(layer);
                return;
            case "active":
                if (Value(typeof(bool), value, attribute) is bool active)
                    o.Active = active;
                return;
            case "position":
                name = nameof(Transform.LocalPosition);
                break;
            case "rotation":
                name = nameof(Transform.LocalEulerAngles);
                break;
            case "scale":
                name = nameof(Transform.LocalScale);
                break;
        }
        foreach (var component in o.ComponentList)
            if (Authoring.MembersOf(component.GetType()).ContainsKey(name))
            {
                Set(component, name, value, attribute);
                return;
            }
        Error(
            attribute,
            $"No component of {o.Name} has a field `{name}`.{Nearest.Hint(name, o.ComponentList.SelectMany(c => Authoring.MembersOf(c.GetType()).Keys))}");
    }

    private void Set(object owner, string name, string text, XObject at)
    {
        if (!Authoring.MembersOf(owner.GetType()).TryGetValue(name, out var member))
        {
            Error(at, $"There is no field `{name}` in {owner.GetType().Name}.{Nearest.Hint(name, Authoring.MembersOf(owner.GetType()).Keys)}");
            return;
        }
        if (IsReference(member.Type) || Authoring.ListItemType(member.Type) is { } listed && IsReference(listed))
        {
            references.Add((owner, member, at, text));
            return;
        }
        try
        {
            object? value = Authoring.Parse(member.Type, text);
            member.Set(owner, value);
            if ((value is Sprite picture ? Theme.Current.FaultOf(picture) : FaultOf(owner, member.Name, text)) is { } fault)
                Error(at, fault);
        }
        catch (Exception e) when (e is FormatException or OverflowException)
        {
            Error(at, $"`{name}` can't be \"{text}\": {e.Message}");
        }
    }

    /// <summary>
    /// Returns what is wrong with an image or style named by a UI component, or null. Otherwise such mistakes would only be noticed on the screen.
    /// </summary>
    private static string? FaultOf(object owner, string member, string text)
    {
        var theme = Theme.Current;
        return (owner, member) switch
        {
            _ when text.Length == 0 => null,
            (Image or Button, nameof(Image.Icon)) => theme.FaultOf(Sprite.Icon(text)),
            (Image, nameof(Image.Panel)) => theme.FaultOf(Sprite.Panel(text)),
            (Button, nameof(Button.Style)) when !theme.Buttons.ContainsKey(text) =>
                $"There is no button style \"{text}\".{Nearest.Hint(text, theme.Buttons.Keys)}",
            (Label, nameof(Label.Style)) when !theme.Texts.ContainsKey(text) => $"There is no text style \"{text}\".{Nearest.Hint(text, theme.Texts.Keys)}",
            _ => null,
        };
    }

    /// <summary>Sets a field that is written as an element: a list, a map or a group of settings.</summary>
    private void SetFromElement(object owner, XElement element)
    {
        string name = element.Name.LocalName;
        if (!Authoring.MembersOf(owner.GetType()).TryGetValue(name, out var member))
        {
            Error(element, $"There is no field `{name}` in {owner.GetType().Name}.{Nearest.Hint(name, Authoring.MembersOf(owner.GetType()).Keys)}");
            return;
        }
        if (typeof(IDictionary).IsAssignableFrom(member.Type))
        {
            var types = member.Type.GetGenericArguments();
            var map = (IDictionary)Activator.CreateInstance(member.Type)!;
            foreach (var entry in element.Elements())
                if (Value(types[0], entry.Attribute("key")?.Value ?? "", entry) is not { } key)
                    continue;
                else if (IsReference(types[1]) && entry.Attribute("value") is { } part && !Templates.Exists(part.Value.TrimStart('@')))
                    entries.Add((owner, member, map, key, part));
                else
                    map[key] = Item(types[1], entry);
            member.Set(owner, map);
        }
        else if (Authoring.ListItemType(member.Type) is { } itemType)
            member.Set(owner, Authoring.ToList(member.Type, itemType, element.Elements().Select(item => Item(itemType, item))));
        else
            member.Set(owner, Item(member.Type, element));
    }

    private object? Item(Type type, XElement element)
    {
        if (element.Attribute("value") is { } value)
        {
            if (!IsReference(type))
                return Value(type, value.Value, value);
            return Templates.Get(value.Value.TrimStart('@')) is { } template ? As(template, type) : null;
        }
        if (!element.HasAttributes && !element.HasElements && element.Value.Length > 0)
            return Value(type, element.Value, element);
        object item = Activator.CreateInstance(type)!;
        foreach (var attribute in element.Attributes().Where(a => a.Name.LocalName != "key" || Authoring.MembersOf(type).ContainsKey("key")))
            Set(item, attribute.Name.LocalName, attribute.Value, attribute);
        foreach (var child in element.Elements())
            SetFromElement(item, child);
        return item;
    }

    private object? Value(Type type, string text, XObject at)
    {
        try
        {
            object? value = Authoring.Parse(type, text);
            if (value is Sprite picture && Theme.Current.FaultOf(picture) is { } fault)
                Error(at, fault);
            return value;
        }
        catch (Exception e) when (e is FormatException or OverflowException)
        {
            Error(at, $"\"{text}\": {e.Message}");
            return null;
        }
    }

    private static bool IsReference(Type type) => typeof(EngineObject).IsAssignableFrom(type) || type.IsInterface;

    private void Finish(SceneObject root)
    {
        foreach (var (owner, member, at, text) in references)
            if (Authoring.ListItemType(member.Type) is { } itemType)
                member.Set(
                    owner, Authoring.ToList(member.Type, itemType, text.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries)
                    .Select(path => Target(owner, member, itemType, at, path)).Where(found => found is not null)));
            else if (Target(owner, member, member.Type, at, text) is { } target)
                member.Set(owner, target);
        references.Clear();
        foreach (var (owner, member, map, key, at) in entries)
            if (Target(owner, member, member.Type.GetGenericArguments()[1], at, at.Value) is { } target)
                map[key] = target;
        entries.Clear();
        foreach (var component in newComponents)
            Wire(component);
        foreach (var component in newComponents)
            Lifecycle.Call(component, static c => c.CallAuthored());
        newComponents.Clear();

        object? Target(object owner, Member member, Type type, XObject at, string path)
        {
            var found = path.StartsWith('@') ? Templates.Get(path[1..]) : FindNamed((owner as Component)?.Object ?? root, root, path);
            object? target = found is null ? null : As(found, type);
            if (target is null)
                Error(at, $"`{member.Name}` needs a {type.Name}, but there is none at \"{path}\".");
            return target;
        }
    }

    private static SceneObject? FindNamed(SceneObject start, SceneObject root, string path) =>
        path == "." ? start : start.Find(path) ?? start.FindDeep(path) ?? (root.Name == path ? root : root.Find(path) ?? root.FindDeep(path));

    private static object? As(SceneObject o, Type type) => type == typeof(SceneObject) ? o : o.Get(type);

    /// <summary>Fills empty object and component fields with the descendant of the same name, and empty lists with that descendant's children.</summary>
    private void Wire(Component component)
    {
        foreach (var member in Authoring.MembersOf(component.GetType()).Values)
        {
            if (member.Type.IsSubclassOf(typeof(EngineObject)) && member.Get(component) is null)
            {
                if (Descendant(component.Object, member.Name, member.Type) is { } target)
                    member.Set(component, target);
                else if (member.Required)
                    Log.Error($"{file}: `{member.Name}` is missing. Add a {member.Type.Name} with this name inside {component.Name}, "
                        + $"or set this field of its {component.GetType().Name}.");
            }
            else if (Authoring.ListItemType(member.Type) is { } itemType && itemType.IsSubclassOf(typeof(EngineObject))
                && member.Get(component) is null or ICollection { Count: 0 }
                && Descendant(component.Object, member.Name, typeof(SceneObject)) is SceneObject group)
                member.Set(component, Authoring.ToList(
                    member.Type, itemType, group.Transform.ChildList.Select(c => As(c.Object, itemType)).Where(found => found is not null)));
        }
    }

    private static object? Descendant(SceneObject o, string name, Type type)
    {
        foreach (var child in o.Transform.ChildList)
        {
            if (string.Equals(child.Object.Name, name, StringComparison.OrdinalIgnoreCase) && As(child.Object, type) is { } match)
                return match;
            if (Descendant(child.Object, name, type) is { } deeper)
                return deeper;
        }
        return null;
    }

    private void Error(XObject at, string message) => Log.Error($"{file}:{Templates.Line(at)}: {message}");
}
