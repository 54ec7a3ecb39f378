namespace QuillfenVR;

/// <summary>An item identity added by code, which gives it a kind afterwards. Until then it is nothing that counts.</summary>
public class DynamicWorldItem : WorldItem
{
    protected override void OnCreated() => ReportExisting();
}
