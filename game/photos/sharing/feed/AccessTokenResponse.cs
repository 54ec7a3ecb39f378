/// <summary>Who is logged in, and what proves it.</summary>
public sealed class AccessTokenResponse
{
    public string Token { get; init; }
    public string TokenSecret { get; init; }
    public string UserId { get; init; }
    public string ScreenName { get; init; }
}
