namespace QuillfenVR;

/// <summary>The online service of a console, which no desktop has.</summary>
public class PS5PSNManager : SingletonBehaviour<PS5PSNManager>
{
    public static bool IsInitialized => false;
    public static int PlayStationUserId => -1;
}
