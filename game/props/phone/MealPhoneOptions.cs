/*
 * Defines the menu points that ask about one meal, the one that orders fixed items, and the
 * wake-up call. Each meal class fills the generic base with its own Choices, so the base can hold
 * one set for each key and return both as plain Choices. Either set carries all of the meal's
 * fields, so what a question leaves out holds its default.
 */
using QuillfenVR;

public class BurgerPhoneOptionData : MealPhoneOptionData<BurgerPhoneOptionData.BurgerChoices>
{
    public class BurgerChoices : Choices
    {
        public bool meatOverVeggie, ketchupOverCoolant, pretzelOverRegular, cheddarOverSwiss, lettuceOverBacon, burntOverRaw;
    }
}

public class PancakePhoneOptionData : MealPhoneOptionData<PancakePhoneOptionData.PancakeChoices>
{
    public class PancakeChoices : Choices
    {
        public bool chocolateOverDirt, syrupOverMayo, somewhatEaten;
        /// <summary>
        /// Left alone it is 1, not 0, in both keys' sets.
        /// </summary>
        public int numPancakes = 1;
    }
}

public class HotdogPhoneOptionData : MealPhoneOptionData<HotdogPhoneOptionData.HotdogChoices>
{
    public class HotdogChoices : Choices
    {
        public bool pretzelOverRegular, mustardOverRelish, rawOverCooked, moreHotdogsOverFewer;
    }
}

public class AssortmentPhoneOptionData : MealPhoneOptionData<AssortmentPhoneOptionData.AssortmentChoices>
{
    public class AssortmentChoices : Choices
    {
        public bool eggOverBacon, avocadoOverToast, cornOverBread;

        /// <summary>A menu may ask, but the kitchen doesn't listen: a platter always comes in heaps.</summary>
        public bool stackOverPile;
    }
}

/// <summary>Brings just these.</summary>
public class DeliveryPhoneOptionData : PhoneOptionData
{
    [Authored] private AttachItem[] deliveryItems = [];

    public AttachItem[] DeliveryItems => deliveryItems;
}

/// <summary>Has the phone call back a minute later.</summary>
public class WakeUpCallOptionData : PhoneOptionData;
