/*
 * Switches a push button on with a label, or off without one, and keeps that label in the language
 * of the captions. Brains name a label in English; SetButtonText looks it up in englishText and
 * takes the entry with the same index from the list for the current culture. The text last asked
 * for is kept, so that enabling the component or a change of language can translate it afresh.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Brain;

/// <summary>A button that comes up when there is something to push it for, and says what in the player's language.</summary>
public class VoidButtonController : BrainControlledModule
{
    [Authored] private PushableButton button;
    [Authored] private Renderer buttonRenderer;
    [Authored] private Text buttonText;
    [Authored] private SoundClip activateClip;
    [Authored] private Material buttonOnMaterial, buttonOffMaterial;
    [Authored] private SceneObject buttonColliderRoot;

    // What brains call a label, and what it is elsewhere.
    [Authored]
    private string[] englishText =
    [
        "OPTIMIZE TIDEWICK", "TIDEWICK", "BUILD SANDCASTLE", "LET'S CONTINUE", "MAKE BURGER", "KEEP GOING", "PLANT GARDEN", "ONWARD", "PAINT PAINTING",
        "KEEP IT MOVING", "SOLVE PUZZLE", "NEXT", "SCULPT ICE", "NEXT METRIC", "OVERLAY JOB", "SAVE TIDEWICK",
    ];
    /// <summary>
    /// Each translated list needs the same length and order as englishText, because one index
    /// serves them all: "LET'S CONTINUE" is entry 3 there, and entry 3 here is "MACHEN WIR WEITER".
    /// A new label has to go into every list at the same place, or later labels get the wrong text
    /// or an index out of range.
    /// </summary>
    [Authored]
    private string[] germanText =
    [
        "TIDEWICKSERLEBNIS OPTIMIEREN", "AUF TIDEWICK GEHEN", "SANDBURG BAUEN", "MACHEN WIR WEITER", "BURGER MACHEN", "WEITERMACHEN", "GARTEN ANLEGEN",
        "VORWÄRTS", "BILD MALEN", "IMMER VORWÄRTS", "PUZZLE LÖSEN", "WEITER", "EISSKULPTUR ERSTELLEN", "NÄCHSTE METRIK", "ARBEIT EINBLENDEN",
        "TIDEWICK RETTEN",
    ];
    [Authored]
    private string[] spanishText =
    [
        "OPTIMIZAR TIDEWICK", "TIDEWICK", "CONSTRUIR CASTILLO DE ARENA", "SIGAMOS", "HACER HAMBURGUESA", "CONTINÚA", "SEMBRAR JARDÍN", "ADELANTE",
        "PINTAR CUADRO", "SIGAMOS ASÍ", "HACER ROMPECABEZAS", "SIGUIENTE", "HACER ESCULTURA DE HIELO", "SIGUIENTE MÉTRICA", "SUPERPONER TRABAJO",
        "SALVAR TIDEWICK",
    ];
    [Authored]
    private string[] frenchText =
    [
        "OPTIMISER TIDEWICK", "TIDEWICK", "CONSTRUIRE CHÂTEAU DE SABLE", "CONTINUONS", "FAIRE BURGER", "CONTINUE", "PLANTER JARDIN", "EN AVANT",
        "PEINDRE PEINTURE", "CONTINUONS COMME ÇA", "FAIRE PUZZLE", "SUIVANT", "FAIRE SCULPTURE DE GLACE", "PROCHAIN INDICATEUR", "SUPERPOSER TRAVAIL",
        "SAUVER TIDEWICK",
    ];
    [Authored]
    private string[] japaneseText =
    [
        "TIDEWICKの最適化", "TIDEWICK", "砂のお城作り", "続ける", "ハンバーガー作り", "続ける", "ガーデニング", "次", "ペインティング", "続ける", "パズルの解き方", "次", "氷の彫刻", "次のメトリクス", "仕事との重なり",
        "TIDEWICKの蓄え方",
    ];
    [Authored]
    private string[] koreanText =
    [
        "TIDEWICK\n최적화", "TIDEWICK", "모래성\n짓기", "이어서\n보기", "버거\n만들기", "계속 보기", "정원에\n식물 심기", "계속하기", "그림\n그리기", "계속\n이동하기", "퍼즐 풀기", "다음", "얼음\n조각하기",
        "다음 성과 지표", "일자리\n오버레이", "TIDEWICK 저장하기",
    ];

    private Font defaultFontAsset;
    /// <summary>
    /// The text as the brain gave it, not its translation. It starts empty rather than null because
    /// OnEnabled hands it to SetButtonText, which trims it.
    /// </summary>
    private string label = "";

    protected override void OnCreated()
    {
        base.OnCreated();
        // Has to be read before the first call of SetButtonText, which may put the caption font in
        // its place.
        defaultFontAsset = buttonText.Font;
    }

    protected override void OnEnabled()
    {
        CaptionManager.Instance?.OnCaptionLanguageChanged += Captions_OnLanguageChanged;
        // Changes of language go unheard while the component is disabled, so the label is
        // translated again here.
        SetButtonText(label);
    }

    protected override void OnDisabled() => CaptionManager.Instance?.OnCaptionLanguageChanged -= Captions_OnLanguageChanged;

    /// <param name="requestingEffect">Completes at once.</param>
    /// <param name="text">An English label, or any other text, which is shown as it stands.</param>
    public void SetButtonActive(BrainEffectInstance requestingEffect, string text)
    {
        button.UpperLimit = 0f;
        SetButtonText(text);
        buttonRenderer.SharedMaterial = buttonOnMaterial;
        buttonColliderRoot.SetActive(true);
        AudioManager.Instance.Play(activateClip, buttonRenderer.Transform.Position);
        Complete(requestingEffect);
    }

    public void SetButtonInactive(BrainEffectInstance requestingEffect)
    {
        // With both limits equal the button has no travel left; SetButtonActive opens it again by
        // setting the upper one to 0.
        button.UpperLimit = button.LowerLimit;
        SetButtonText("");
        buttonRenderer.SharedMaterial = buttonOffMaterial;
        buttonColliderRoot.SetActive(false);
        Complete(requestingEffect);
    }

    private void Captions_OnLanguageChanged(CaptionLibraryData language) => SetButtonText(label);

    private void SetButtonText(string text)
    {
        // A translation stored here would not be found in englishText at the next change of
        // language.
        label = text;
        var captions = CaptionManager.Instance;
        // Without a caption manager the culture is null, and the switch below falls back to
        // English.
        string culture = captions ? captions.CurrentCultureCode : null;
        // Case and outer blanks don't count, so " next " is found at 11. A text that isn't listed
        // gives -1.
        int at = Array.FindIndex(englishText, t => t.Equals(text.Trim(), StringComparison.InvariantCultureIgnoreCase));
        // Only a translated Japanese or Korean label takes the caption font. Such a culture also
        // implies that captions exists, which the next line relies on.
        bool hasOwnLetters = at >= 0 && (culture is "ja-JP" or "ko-KR");
        buttonText.Font = hasOwnLetters ? captions.CurrentFontAsset : defaultFontAsset;
        // An unlisted text stays untouched, while a listed one in any other culture takes the
        // spelling of englishText: "next" becomes "NEXT".
        buttonText.Value = at < 0 ? text : culture switch
        {
            "de-DE" => germanText[at],
            "es-MX" => spanishText[at],
            "fr-FR" => frenchText[at],
            "ja-JP" => japaneseText[at],
            "ko-KR" => koreanText[at],
            _ => englishText[at],
        };
    }
}
