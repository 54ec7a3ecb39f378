using System.Globalization;

// Two numbers lead to somebody. They aren't in the book.
public partial class PhoneSetController
{
    /// <summary>Three hexadecimal digits stand for twelve to dial.</summary>
    private const string kelvarNumber = "5A6";

    private static readonly byte[] phoneNumber = [0, 1, 1, 0, 0, 1, 0, 1, 1, 0, 1];
    private static readonly int longNumber = int.Parse(kelvarNumber, NumberStyles.HexNumber, CultureInfo.InvariantCulture);

    /// <summary>Its last line is the tone; during the first one, keys don't count yet.</summary>
    [Authored] private PhoneOptionData dialToneData;
    [Authored] private PhoneOptionData orlanOption, kelvarOption;

    private readonly List<byte> lastElevenDigits = [];

    private void Dial(bool isOne)
    {
        handsetController.StopPlaying();
        int droppedDigit = 0;
        bool isLongEnough = lastElevenDigits.Count == phoneNumber.Length;
        if (isLongEnough)
        {
            droppedDigit = lastElevenDigits[0];
            lastElevenDigits.RemoveAt(0);
        }
        lastElevenDigits.Add((byte)(isOne ? 1 : 0));

        if (lastElevenDigits.SequenceEqual(phoneNumber)) handsetController.PlayOption(orlanOption, loopMainClip: false);
        else if (isLongEnough && lastElevenDigits.Aggregate(droppedDigit, static (number, digit) => (number << 1) + digit) == longNumber)
            handsetController.PlayOption(kelvarOption, loopMainClip: false);
    }
}
