using System.Buffers.Binary;
using System.IO.Compression;

namespace Engine;

/// <summary>Reads and writes PNG images with 8 bits per channel, in grayscale or color.</summary>
public static class Png
{
    private const int MaxSideLength = 8192;
    private static readonly uint[] crcTable = MakeCrcTable();

    private static ReadOnlySpan<byte> Signature => [0x89, (byte)'P', (byte)'N', (byte)'G', 0x0D, 0x0A, 0x1A, 0x0A];

    public static byte[] Write(Texture picture)
    {
        using var file = new MemoryStream();
        file.Write(Signature);

        Span<byte> header = stackalloc byte[13];
        BinaryPrimitives.WriteInt32BigEndian(header, picture.Width);
        BinaryPrimitives.WriteInt32BigEndian(header[4..], picture.Height);
        (header[8], header[9]) = (8, picture.IsGray ? (byte)0 : (byte)6);
        WriteChunk(file, "IHDR"u8, header);

        using var packed = new MemoryStream();
        using (var packer = new ZLibStream(packed, CompressionLevel.Optimal, leaveOpen: true))
        {
            int row = picture.Width * picture.Channels;
            // PNG files start with the top row. Each row begins with its filter type, here 0 for none.
            for (int y = picture.Height - 1; y >= 0; y--)
            {
                packer.WriteByte(0);
                packer.Write(picture.Pixels, y * row, row);
            }
        }
        WriteChunk(file, "IDAT"u8, packed.ToArray());
        WriteChunk(file, "IEND"u8, []);
        return file.ToArray();
    }

    /// <summary>Returns the image, or null if the file is damaged or has an unsupported format.</summary>
    public static Texture? Read(byte[] file)
    {
        try
        {
            return Decode(file);
        }
        catch (Exception e) when (e is InvalidDataException or IOException or ArgumentOutOfRangeException or IndexOutOfRangeException)
        {
            return null;
        }
    }

    private static Texture? Decode(ReadOnlySpan<byte> file)
    {
        if (!file.StartsWith(Signature))
            return null;
        int width = 0, height = 0, channels = 0;
        using var packed = new MemoryStream();
        for (var rest = file[8..]; rest.Length >= 12;)
        {
            int length = BinaryPrimitives.ReadInt32BigEndian(rest);
            var kind = rest.Slice(4, 4);
            var data = rest.Slice(8, length);
            if (kind.SequenceEqual("IHDR"u8))
            {
                (width, height) = (BinaryPrimitives.ReadInt32BigEndian(data), BinaryPrimitives.ReadInt32BigEndian(data[4..]));
                channels = data[9] switch { 0 => 1, 2 => 3, 4 => 2, 6 => 4, _ => 0 };
                bool isPlain = data[8] == 8 && data[12] == 0;
                if (!isPlain || channels == 0 || width is <= 0 or > MaxSideLength || height is <= 0 or > MaxSideLength)
                    return null;
            }
            else if (kind.SequenceEqual("IDAT"u8))
                packed.Write(data);
            rest = rest[(length + 12)..];
        }
        if (channels == 0)
            return null;

        packed.Position = 0;
        using var unpacker = new ZLibStream(packed, CompressionMode.Decompress);
        bool isGray = channels == 1;
        var pixels = new byte[width * height * (isGray ? 1 : 4)];
        byte[] row = new byte[width * channels], above = new byte[row.Length];
        for (int y = height - 1; y >= 0; y--)
        {
            int filter = unpacker.ReadByte();
            unpacker.ReadExactly(row);
            Unfilter(filter, row, above, channels);
            if (isGray)
                row.CopyTo(pixels, y * width);
            else
                for (int x = 0; x < width; x++)
                    CopyPixel(row.AsSpan(x * channels, channels), pixels.AsSpan((y * width + x) * 4, 4));
            (row, above) = (above, row);
        }
        return new(width, height, isGray, pixels);
    }

    private static void CopyPixel(ReadOnlySpan<byte> from, Span<byte> to)
    {
        bool hasColors = from.Length > 2;
        (to[0], to[1], to[2]) = hasColors ? (from[0], from[1], from[2]) : (from[0], from[0], from[0]);
        to[3] = from.Length % 2 == 0 ? from[^1] : (byte)255;
    }

    private static void Unfilter(int filter, byte[] row, byte[] above, int step)
    {
        for (int i = 0; i < row.Length; i++)
        {
            int left = i >= step ? row[i - step] : 0, up = above[i], corner = i >= step ? above[i - step] : 0;
            row[i] += (byte)(filter switch
            {
                0 => 0,
                1 => left,
                2 => up,
                3 => (left + up) / 2,
                4 => Nearest(left, up, corner),
                _ => throw new InvalidDataException(),
            });
        }

        static int Nearest(int left, int up, int corner)
        {
            int guess = left + up - corner;
            int toLeft = Math.Abs(guess - left), toUp = Math.Abs(guess - up), toCorner = Math.Abs(guess - corner);
            return toLeft <= toUp && toLeft <= toCorner ? left : toUp <= toCorner ? up : corner;
        }
    }

    private static void WriteChunk(MemoryStream file, ReadOnlySpan<byte> kind, ReadOnlySpan<byte> data)
    {
        Span<byte> number = stackalloc byte[4];
        BinaryPrimitives.WriteInt32BigEndian(number, data.Length);
        file.Write(number);
        file.Write(kind);
        file.Write(data);
        uint crc = uint.MaxValue;
        foreach (byte b in kind)
            crc = crcTable[(crc ^ b) & 0xFF] ^ (crc >> 8);
        foreach (byte b in data)
            crc = crcTable[(crc ^ b) & 0xFF] ^ (crc >> 8);
        BinaryPrimitives.WriteUInt32BigEndian(number, ~crc);
        file.Write(number);
    }

    private static uint[] MakeCrcTable()
    {
        var table = new uint[256];
        for (uint i = 0; i < 256; i++)
        {
            uint value = i;
            for (int bit = 0; bit < 8; bit++)
                value = (value & 1) != 0 ? 0xEDB88320 ^ (value >> 1) : value >> 1;
            table[i] = value;
        }
        return table;
    }
}
