/// <summary>Some things are only there while the resort celebrates, others only while it doesn't.</summary>
public class PartyDecorations : Component
{
    [Authored] private SceneObject[] partyObjects = [], nonPartyObjects = [];

    protected override void OnEnabled()
    {
        if (!PartyManager.Instance) return;

        PartyManager.Instance.OnChangedActive += Show;
        Show(PartyManager.Instance.IsPartyActive);
    }

    protected override void OnDisabled() => PartyManager.Instance?.OnChangedActive -= Show;

    private void Show(bool isPartyOn)
    {
        partyObjects.SetActive(isPartyOn);
        nonPartyObjects.SetActive(!isPartyOn);
    }
}
