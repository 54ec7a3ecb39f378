namespace QuillfenVR;

/// <summary>Settles one value that many owners want to influence: folds their requests, oldest first, whenever these change.</summary>
public sealed class LensManager<T>
{
    private readonly List<LensRequest<T>> requests = new(8);
    private readonly List<T> valuesToEvaluate = new(8);
    private Func<List<T>, T> evaluateFunc;

    /// <param name="evaluateFunc">May reorder the list, but must not keep it.</param>
    public LensManager(Func<List<T>, T> evaluateFunc) => SetEvaluateFunc(evaluateFunc);

    /// <summary>Raised with the result after every evaluation, whether or not it changed.</summary>
    public event Action<T> OnEvaluate = static _ => { };

    public T CachedResult { get; private set; }

    public static implicit operator T(LensManager<T> lens) => lens is null ? default : lens.CachedResult;

    public void SetEvaluateFunc(Func<List<T>, T> evaluateFunc)
    {
        this.evaluateFunc = evaluateFunc;
        Evaluate();
    }

    /// <summary>False if this very request is there already.</summary>
    public bool AddRequest(LensRequest<T> request)
    {
        if (requests.Contains(request)) return false;

        requests.Add(request);
        Evaluate();
        return true;
    }

    /// <summary>Adds those that aren't there yet, and evaluates once.</summary>
    public void AddRequests(LensRequest<T>[] added)
    {
        foreach (var request in added)
            if (!requests.Contains(request)) requests.Add(request);
        Evaluate();
    }

    public void RemoveRequest(LensRequest<T> request)
    {
        if (requests.Remove(request)) Evaluate();
    }

    /// <summary>Removes all requests of an owner, and those without one.</summary>
    public void RemoveRequestsWithContext(object context, bool evaluate = true)
    {
        int before = requests.Count;
        for (int i = before - 1; i >= 0; i--)
            if (requests[i].GetContext() is not { } owner || ReferenceEquals(owner, context)) requests.RemoveAt(i);
        if (evaluate && requests.Count < before) Evaluate();
    }

    public void ClearRequests()
    {
        requests.Clear();
        Evaluate();
    }

    /// <summary>Folds the requests anew. For owners that have changed the value of theirs.</summary>
    public void Evaluate()
    {
        valuesToEvaluate.Clear();
        requests.RemoveAll(static r => r.GetContext() is null);
        foreach (var request in requests) valuesToEvaluate.Add(request.value);
        CachedResult = evaluateFunc(valuesToEvaluate);
        OnEvaluate(CachedResult);
    }
}
