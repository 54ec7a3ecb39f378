using QuillfenVR;

/// <summary>Lets people see and hear how warm an item is: steam, a whistle, a label that turns blue.</summary>
[Needs(typeof(TemperatureItem))]
public class TemperatureSigns : Component
{
    [Authored] private Sign[] signs = [];

    // A colour for each temperature, from the coldest to the hottest.
    [Authored] private ColorableItem tinted;
    [Authored] private Gradient colors = new();
    [Authored] private float coldest, hottest = 100f;

    private TemperatureItem item;

    public class Sign
    {
        public TemperatureComparisonType when = TemperatureComparisonType.EqualOrHotterThan;
        public SimplifiedTemperatureType than;

        /// <summary>An effect plays while it is so; anything else is there while it is so.</summary>
        public SceneObject show;
    }

    protected override void OnEnabled()
    {
        item = Get<TemperatureItem>();
        item.OnTemperatureChangeWholeUnit += Show;
        item.OnInitComplete += Show;
        Show(item);
    }

    protected override void OnDisabled()
    {
        item.OnTemperatureChangeWholeUnit -= Show;
        item.OnInitComplete -= Show;
    }

    private void Show(TemperatureItem changed)
    {
        foreach (var sign in signs)
        {
            bool isSo = TemperatureManager.EvaluateTemperatureComparison(sign.when, changed, sign.than);
            if (!sign.show.TryGet(out ParticleSystem effect)) sign.show.SetActive(isSo);
            else if (isSo && !effect.IsPlaying) effect.Play();
            else if (!isSo && effect.IsPlaying) effect.Stop(); // what is in the air may drift away
        }
        if (tinted != null) tinted.ChangeColor(colors.Evaluate(Maths.InverseLerp(coldest, hottest, changed.TemperatureCelsius)));
    }
}
