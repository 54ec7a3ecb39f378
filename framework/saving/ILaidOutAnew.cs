namespace QuillfenVR;

/// <summary>A thing that its place lays out anew each time, and that no saved game has to keep.</summary>
public interface ILaidOutAnew
{
    /// <summary>Whether that is so at this moment.</summary>
    bool IsLaidOutAnew => true;
}

/// <summary>Stocks itself: what is in it or on it comes anew with it.</summary>
public interface IStocksItself
{
    /// <summary>Whether that is so for this one.</summary>
    bool ComesAnew(WorldItem item) => true;

    /// <summary>What was taken is there again the next day only.</summary>
    bool RunsOut => false;
}

/// <summary>Brings some things anew, and leaves alone what else lies there.</summary>
public interface IKeepsStock
{
    bool IsInStock(PickupableItem item);
}

/// <summary>The thing is only a beginning: it becomes another one, which stays.</summary>
public interface IBecomesAnother
{
    /// <summary>The template of that, if its place misses it once it is gone.</summary>
    SceneObject Becomes => null;
}

/// <summary>Stands where something put together is to lie. Whoever asks what lies there has it make way at once.</summary>
public interface IMakesWay
{
    void MakeWay();
}
