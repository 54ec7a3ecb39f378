/// <summary>What a server gives a program that wants to log somebody in. It is good for one login.</summary>
public sealed class RequestTokenResponse
{
    public string Token { get; init; }
    public string TokenSecret { get; init; }
}
