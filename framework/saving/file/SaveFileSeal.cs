using System.Buffers.Binary;
using QuillfenVR.PNG;

namespace QuillfenVR.Saving;

/// <summary>The end of a saved game's file tells whether all before it is as it was written. Older files have none.</summary>
public static class SaveFileSeal
{
    private const int Length = 8;

    private static ReadOnlySpan<byte> Mark => "SEAL"u8;

    public static byte[] Put(ReadOnlySpan<byte> content)
    {
        byte[] file = new byte[content.Length + Length];
        content.CopyTo(file);
        Mark.CopyTo(file.AsSpan(content.Length));
        BinaryPrimitives.WriteUInt32LittleEndian(file.AsSpan(content.Length + Mark.Length), PNGEncoder.CRC(content));
        return file;
    }

    /// <summary>The content without its seal.</summary>
    /// <exception cref="InvalidDataException">It is not what was sealed.</exception>
    public static byte[] Open(byte[] file)
    {
        if (file.Length < Length || !file.AsSpan(file.Length - Length, Mark.Length).SequenceEqual(Mark)) return file;

        byte[] content = file[..^Length];
        return BinaryPrimitives.ReadUInt32LittleEndian(file.AsSpan(file.Length - sizeof(uint))) == PNGEncoder.CRC(content)
            ? content : throw new InvalidDataException("Its checksum is wrong.");
    }
}
