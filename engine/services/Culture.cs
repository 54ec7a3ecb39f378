using System.Runtime.InteropServices;
using static SDL.SDL3;

namespace Tidewick.Engine;

/// <summary>A language by its code, such as <c>ja-JP</c>, and by the name that its own readers know.</summary>
public sealed record Culture(string Code, string NativeName)
{
    private static readonly Culture[] Known =
    [
        new("de-DE", "Deutsch"), new("en-US", "English"), new("es-MX", "Español"), new("fr-FR", "Français"),
        new("ja-JP", "日本語"), new("ko-KR", "한국어"), new("zh-CN", "中文"),
    ];

    /// <summary>The two letters of the language that the player's system speaks; empty when it doesn't say.</summary>
    public static unsafe string SystemLanguage
    {
        get
        {
            using var preferred = SDL_GetPreferredLocales();
            return preferred is { Count: > 0 } ? Marshal.PtrToStringUTF8((nint)preferred[0].language) ?? "" : "";
        }
    }

    public static Culture? Find(string code) => Array.Find(Known, c => c.Code == code);
}
