// The game server as a program of its own.
Console.WriteLine("The server host is not ready yet.");
