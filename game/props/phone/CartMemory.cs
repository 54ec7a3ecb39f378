using QuillfenVR.Saving;

/// <summary>Lets a saved game find the cart before the door, if it was still there.</summary>
public class CartMemory : ChangesUnnoticed
{
    [Authored] private PhoneSetController phone;

    [SaveAndLoad]
    private bool IsCartThere
    {
        get => phone.HasCart;
        set
        {
            if (value) phone.SendCart();
        }
    }
}
