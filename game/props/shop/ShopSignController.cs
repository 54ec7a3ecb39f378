using System.Collections;
using QuillfenVR.Brain;

/// <summary>Shows what a shop's keeper counts in a variable, as a balance.</summary>
public class ShopSignController : Component
{
    private const float SecondsBetweenLooks = 0.5f;

    [Authored] private string brainVariableName = "";
    [Authored] private BrainData brainContext;
    [Authored] private Text label;

    private BrainVariableStatusController balance;

    protected override void OnEnabled() => Start(FindBalance());

    /// <summary>The keeper may wake up later than the shop.</summary>
    private IEnumerator FindBalance()
    {
        BrainDataStatusController brain;
        while ((brain = BrainManager.Instance.GetBrainStatusFromBrainData(brainContext, warnAboutMultiple: true)) is null)
            yield return Wait.Seconds(SecondsBetweenLooks);

        if (!brain.LocalVariableListStatus.VariableStatuses.TryGetValue(brainVariableName, out balance)) yield break;

        balance.OnVariableChanged += ShowBalance;
        ShowBalance(balance); // a guest who comes back may meet one who has begun anew
    }

    protected override void OnDisabled()
    {
        balance?.OnVariableChanged -= ShowBalance;
        balance = null;
    }

    private void ShowBalance(BrainVariableStatusController variable)
    {
        int value = variable.GetIntValue();
        label.Value = value < 0 ? $"Shopping\n<color=red>Balance: {value}$</color>" : $"Shopping\nBalance: {value}$";
    }
}
