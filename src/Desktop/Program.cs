// Starts server, game and window.
Console.WriteLine("The game is not ready yet.");
