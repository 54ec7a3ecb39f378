/*
 * Searches loaded assemblies for EngineObject types, and holds a content path relative to the
 * working directory.
 */
namespace Tidewick.Engine;
/// <summary>
/// Compares simple names, so a namespace-qualified one gives null; of several matches the first
/// wins.
/// </summary>
public static class ClassTable { public static Type? Find(string n) => AppDomain.CurrentDomain.GetAssemblies().SelectMany(a => a.GetTypes()).FirstOrDefault(t => t.Name == n && typeof(EngineObject).IsAssignableFrom(t)); }
public static class Folders { public static string Content = "content"; }
