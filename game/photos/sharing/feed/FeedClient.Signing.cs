/*
 * Builds the authorization header that FeedClient gives to each request. DefaultParameters or
 * ParametersOf starts a dictionary, the caller adds its own values, and GetFinalOAuthHeader writes
 * out the listed ones with a signature from GenerateSignature. The dictionary must be complete by
 * then, since a value changed afterwards no longer fits the signature. The secrets travel in the
 * same dictionary, but only form the key.
 */
using System.Globalization;
using System.Security.Cryptography;
using System.Text;

/// <summary>How requests prove who sends them: OAuth 1.0a.</summary>
public sealed partial class FeedClient
{
    private const string Method = "POST", Realm = "Feed API";
    private const string Consumer = "oauth_consumer_secret", TokenSecret = "oauth_token_secret", Signature = "oauth_signature";

    /// <summary>
    /// A parameter that isn't listed, such as oauth_callback or status, is signed all the same, so
    /// the caller has to send it in the form.
    /// </summary>
    private static readonly string[] OAuthParametersToIncludeInHeader =
        ["oauth_version", "oauth_nonce", "oauth_timestamp", "oauth_signature_method", "oauth_consumer_key", "oauth_token", "oauth_verifier"];

    // They make the signature, and are never sent.
    private static readonly string[] SecretParameters = [Consumer, TokenSecret, Signature];

    /// <summary>
    /// Nonce and timestamp are made afresh, so each request needs a dictionary of its own.
    /// </summary>
    private Dictionary<string, string> DefaultParameters() => new()
    {
        ["oauth_version"] = "1.0",
        ["oauth_nonce"] = RandomNumberGenerator.GetInt32(123400, int.MaxValue).ToString("X", CultureInfo.InvariantCulture),
        ["oauth_timestamp"] = Math.Round((DateTime.UtcNow - DateTime.UnixEpoch).TotalSeconds).ToString("F0", CultureInfo.InvariantCulture),
        ["oauth_signature_method"] = "HMAC-SHA1",
        ["oauth_consumer_key"] = account.Key,
        [Consumer] = account.Secret,
    };

    private Dictionary<string, string> ParametersOf(AccessTokenResponse login)
    {
        var parameters = DefaultParameters();
        (parameters["oauth_token"], parameters[TokenSecret]) = (login.Token, login.TokenSecret);
        return parameters;
    }

    public static string GetFinalOAuthHeader(string address, Dictionary<string, string> parameters)
    {
        var text = new StringBuilder($"OAuth realm=\"{Realm}\"");
        foreach (var (name, value) in Sorted(parameters))
            if (OAuthParametersToIncludeInHeader.Contains(name)) text.Append($",{UrlEncode(name)}=\"{UrlEncode(value)}\"");
        return text.Append($",{Signature}=\"{UrlEncode(GenerateSignature(address, parameters))}\"").ToString();
    }

    public static string GenerateSignature(string address, Dictionary<string, string> parameters)
    {
        string sent = string.Join('&', Sorted(parameters).Where(static p => !SecretParameters.Contains(p.Key)).Select(static p => $"{UrlEncode(p.Key)}={UrlEncode(p.Value)}"));
        // The parameters are encoded a second time here: a space in a status is %20 in sent and
        // %2520 in signed.
        string signed = $"{Method}&{UrlEncode(NormalizeUrl(address))}&{UrlEncode(sent)}";
        // Before login there is no token secret; the key then ends with the "&", which must stay.
        string key = $"{UrlEncode(parameters[Consumer])}&{UrlEncode(parameters.GetValueOrDefault(TokenSecret))}";
        return Convert.ToBase64String(HMACSHA1.HashData(Encoding.ASCII.GetBytes(key), Encoding.ASCII.GetBytes(signed)));
    }

    /// <summary>
    /// Ordinal, because the server has to arrive at the same order whatever the player's language.
    /// </summary>
    private static IEnumerable<KeyValuePair<string, string>> Sorted(Dictionary<string, string> parameters) =>
        parameters.OrderBy(static p => p.Key, StringComparer.Ordinal);

    public static string UrlEncode(string text) => string.IsNullOrEmpty(text) ? "" : Uri.EscapeDataString(text);

    /// <summary>Without what follows the path, and without a port that goes without saying.</summary>
    public static string NormalizeUrl(string address)
    {
        // For https, port 443 is dropped and 8080 stays.
        var uri = new Uri(address);
        return $"{uri.Scheme}://{uri.Host}{(uri.IsDefaultPort ? "" : $":{uri.Port}")}{uri.AbsolutePath}";
    }
}
