namespace QuillfenVR.Audio;

/// <summary>What is written on signs and panels, and what they say in other languages.</summary>
[Content(Home = "Captions")]
public class SignWords : Asset
{
    [Authored] private List<SignWord> words = [];

    /// <summary>Further ones, by what they are about.</summary>
    [Authored] private List<SignWords> more = [];

    /// <summary>By what is written; null for a language in which signs are written anyway.</summary>
    public static Dictionary<string, string> In(string cultureCode)
    {
        Func<SignWord, string> said = cultureCode?[..2] switch
        {
            "ja" => static w => w.Japanese,
            "ko" => static w => w.Korean,
            "zh" => static w => w.Chinese,
            _ => null,
        };
        if (said is null) return null;

        var found = new Dictionary<string, string>();
        Assets.Load<SignWords>("Signs").AddTo(found, said);
        return found;
    }

    private void AddTo(Dictionary<string, string> found, Func<SignWord, string> said)
    {
        foreach (var word in words) found[word.English] = said(word);
        foreach (var others in more) others.AddTo(found, said);
    }
}

public struct SignWord
{
    public string English, Japanese, Korean, Chinese;
}
