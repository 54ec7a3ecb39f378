/// <summary>
/// Three named values, of which Fud is the default.
/// </summary>
public enum TomStats { Fud, Luv, Slf }
