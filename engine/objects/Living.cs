namespace Tidewick.Engine;

public static class Living
{
    extension<T>(T? thing) where T : EngineObject
    {
        /// <summary>The thing itself, or null once it is destroyed. A pattern such as "is { } body" would also match a destroyed one.</summary>
        public T? Alive => thing ? thing : null;
    }
}
