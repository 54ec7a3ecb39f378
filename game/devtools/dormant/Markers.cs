// Older scenes and templates may name these. They load, and do nothing.

public class PlaceAlongSpline : Component;
public class MeshColorer : Component;
public class QuestSceneSerializer : Component;

namespace QuillfenVRTools
{
    public class SpeechToTextCoroutine;
    public class RadialTimer : Component;
    public class Trello : Component;
    public class TrelloCardUI : Component;
}
