#:package Material.Icons

// Prints what content/ui/outlines.json needs for an icon of the icon set: dotnet run docs/icon.cs Anvil
using Material.Icons;

foreach (string name in args)
    Console.WriteLine($"    \"{name}\": \"{MaterialIconDataProvider.GetData(Enum.Parse<MaterialIconKind>(name))}\",");
