using QuillfenVR;
using QuillfenVR.Brain;

// The props of a play: what it is about, what players can take, and which food is safe.
public partial class StageController
{
    private const int MostProps = 12;

    // Set in the scene: foods in stock, in the order of their shelves, and those among which one is safe.
    [Authored] private List<UniqueObjectData> FoodItems = [];
    [Authored] private AutoStockingItemRespawner[] FoodSpawners = [];
    [Authored] private SceneObject[] SafeFoods = [];

    private readonly WorldItemData[] propDatas = new WorldItemData[MostProps];
    private readonly List<UniqueObjectData> remainingFoodItems = [];
    private int safeFood;

    private WorldItemData SafeKind => SafeFoods[safeFood].Get<WorldItem>().Data;

    /// <param name="fromInventory">Remembers what the bot has at a place, not the given kind.</param>
    public void SetPropData(BrainEffectInstance effect, bool fromInventory, int propNumber, UniqueObjectData Bot = null, int inventoryIndex = 0, WorldItemData data = null)
    {
        propDatas[propNumber] = fromInventory ? Find(Bot).InventoryController.CurrentInventory[inventoryIndex].WorldItem.Data : data;
        Complete(effect);
    }

    public void SetRandomSafeFood(BrainEffectInstance effect, int propNumber)
    {
        safeFood = SharedRandom.Range(0, SafeFoods.Length);
        SafeFoods[safeFood].SetActive(true);
        propDatas[propNumber] = SafeKind;
        Complete(effect);
    }

    [BrainEffectOutcomes("True", "False")]
    public void CheckIfAccusationCorrect(BrainEffectInstance effect, int FoodId) => Complete(effect, SafeKind == propDatas[FoodId] ? "True" : "False");

    /// <summary>Goes on only if the safe food is that prop.</summary>
    public void CheckIfSafeFoodIsProp(BrainEffectInstance effect, int propNumber)
    {
        if (SafeKind == propDatas[propNumber]) Complete(effect);
    }

    public void ResetSafe(BrainEffectInstance effect)
    {
        foreach (var food in SafeFoods) food.SetActive(false);
        Complete(effect);
    }

    public void ResetFoods(BrainEffectInstance effect)
    {
        remainingFoodItems.Clear();
        remainingFoodItems.AddRange(FoodItems);
        Complete(effect);
    }

    public void RemoveFood(BrainEffectInstance effect, UniqueObjectData Data)
    {
        remainingFoodItems.Remove(Data);
        Complete(effect);
    }

    /// <summary>The bot takes one that nobody has taken yet; its shelf moves up.</summary>
    public void GrabRandomFood(BrainEffectInstance effect, UniqueObjectData bot)
    {
        if (remainingFoodItems.Count == 0)
        {
            Complete(effect);
            return;
        }
        var food = MathUtils.Random(remainingFoodItems);
        remainingFoodItems.Remove(food);
        Find(bot).GrabItem(effect, food);
        if (FoodItems.IndexOf(food) is >= 0 and var shelf && shelf < FoodSpawners.Length) FoodSpawners[shelf].MoveGroupForward();
    }

    /// <param name="fromStorage">Names the prop of that number, not the given kind.</param>
    [BrainEffectOutcomes("Finished", "Interrupted", "Skipped")]
    public void SayPropData(BrainEffectInstance effect, AudioNameDataMatrix Matrix, UniqueObjectData TalkBot, int propNumber, bool fromStorage = true, WorldItemData data = null) =>
        Find(TalkBot).PlayBotAction(effect, Matrix.GetAudioNameFromWorldItemData(fromStorage ? propDatas[propNumber] : data)?.GetClip());

    /// <summary>The bot takes such a prop from now on.</summary>
    public void SetDesiredProp(BrainEffectInstance effect, UniqueObjectData bot, int propNumber)
    {
        Find(bot).ManuallyRegisterItemOfInterest(null, propDatas[propNumber]);
        Complete(effect);
    }

    private static Bot Find(UniqueObjectData bot) => BrainManager.Instance.GetObjectInstanceFromUniqueObjectData(bot).Get<Bot>();
}
