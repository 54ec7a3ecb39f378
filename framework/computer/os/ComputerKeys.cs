namespace QuillfenVR.Computer;

/// <summary>Numbers of the keys that print nothing. Others have the number of their character: 'a' is 97, '0' is 48.</summary>
public static class ComputerKeys
{
    public const int Backspace = 8, Tab = 9, Return = 13, Escape = 27, Space = 32, Delete = 127;
    public const int Up = 273, Down = 274, Right = 275, Left = 276, F1 = 282;

    /// <summary>The digit that a key of the upper row types; -1 for others.</summary>
    public static int DigitOf(int key) => key is >= '0' and <= '9' ? key - '0' : -1;
}
