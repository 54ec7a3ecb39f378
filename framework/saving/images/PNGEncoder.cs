using System.Buffers.Binary;
using System.IO.Compression;

namespace QuillfenVR.PNG;

/// <summary>Turns pixels into the content of a PNG file. Works on any thread.</summary>
public static class PNGEncoder
{
    private const int BytesPerPixel = 4;

    private static readonly uint[] CRCTable = MakeCRCTable();

    /// <param name="rgbImageData">Red, green, blue and alpha, a byte each.</param>
    /// <param name="flipVertically">For rows that run from the bottom up.</param>
    public static byte[] Encode(int imageWidth, int imageHeight, byte[] rgbImageData, bool flipVertically)
    {
        var file = new MemoryStream();
        file.Write([0x89, (byte)'P', (byte)'N', (byte)'G', (byte)'\r', (byte)'\n', 0x1A, (byte)'\n']);
        WriteChunk(file, "IHDR"u8, () =>
        {
            WriteNumber(file, (uint)imageWidth);
            WriteNumber(file, (uint)imageHeight);
            file.Write([8, 6, 0, 0, 0]); // bits per channel; colour with alpha; the only compression and filtering there are; not interlaced
        });
        WriteChunk(file, "IDAT"u8, () =>
        {
            int rowLength = imageWidth * BytesPerPixel;
            using var packed = new ZLibStream(file, CompressionLevel.Optimal, leaveOpen: true);
            for (int row = 0; row < imageHeight; row++)
            {
                packed.WriteByte(0); // as it is, not as the difference to its neighbours
                packed.Write(rgbImageData, (flipVertically ? imageHeight - 1 - row : row) * rowLength, rowLength);
            }
        });
        WriteChunk(file, "IEND"u8, static () => { });
        return file.ToArray();
    }

    /// <summary>Length of the data, type, data, check sum of type and data.</summary>
    private static void WriteChunk(MemoryStream file, ReadOnlySpan<byte> type, Action writeData)
    {
        int start = (int)file.Position;
        WriteNumber(file, 0);
        file.Write(type);
        writeData();
        int end = (int)file.Position, checkedFrom = start + sizeof(uint);
        file.Position = start;
        WriteNumber(file, (uint)(end - checkedFrom - type.Length));
        file.Position = end;
        WriteNumber(file, CRC(file.GetBuffer().AsSpan(checkedFrom..end)));
    }

    private static void WriteNumber(MemoryStream file, uint number)
    {
        Span<byte> bytes = stackalloc byte[sizeof(uint)];
        BinaryPrimitives.WriteUInt32BigEndian(bytes, number);
        file.Write(bytes);
    }

    internal static uint CRC(ReadOnlySpan<byte> data)
    {
        uint crc = uint.MaxValue;
        foreach (byte b in data) crc = CRCTable[(crc ^ b) & 0xFF] ^ (crc >> 8);
        return ~crc;
    }

    private static uint[] MakeCRCTable()
    {
        var table = new uint[256];
        for (uint n = 0; n < table.Length; n++)
        {
            uint entry = n;
            for (int bit = 0; bit < 8; bit++) entry = (entry & 1) != 0 ? (entry >> 1) ^ 0xEDB88320 : entry >> 1;
            table[n] = entry;
        }
        return table;
    }
}
