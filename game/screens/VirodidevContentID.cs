/// <summary>What a screen can show.</summary>
public enum VirodidevContentID
{
    None = 0,

    // In the order of the television's dial.
    Channel1 = 1,
    Channel2 = 2,
    Channel3 = 3,
    Channel4 = 4,
    Channel5 = 5,

    TapeA = 17,
    TapeB = 18,
    TapeC = 19,

    /// <summary>A console without a cartridge.</summary>
    Game0 = 32,
    GameA = 33,
    Game0x800 = 34,
    GameB = 35,
    GameDerEvidov = 36,
    GameRaraVuvovi = 37,
    GameDuzodeDivoru = 38,
    GameDezizoDuzezuv = 39,
    GameRavoveded = 40,
}
