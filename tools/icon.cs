#:package Material.Icons

// Prints the lines that add icons from Material Design Icons to content/ui/outlines.json. Example: dotnet run tools/icon.cs Anvil Sword
using Material.Icons;

foreach (string name in args)
    Console.WriteLine($"    \"{name}\": \"{MaterialIconDataProvider.GetData(Enum.Parse<MaterialIconKind>(name))}\",");
