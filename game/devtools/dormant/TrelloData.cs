namespace QuillfenVRTools;

public record struct BoardData(string name, string id);

/// <summary>All as the service tells it.</summary>
public record struct ListData(string id, string name, string closed, string idBoard);

/// <summary>Where a developer's reports of faults go: boards, and their lists.</summary>
/// <remarks>The token stands in the developer's own environment, and in no file.</remarks>
public class TrelloData : Asset
{
    public class TrelloUser(string id = "", string fullName = "")
    {
        public string id = id, fullName = fullName;
    }

    public const string CURRENT_BOARD_KEY = "CurrentBoard", CURRENT_LIST_KEY = "CurrentList", TOKEN_KEY = "IssueReportToken";
    public const string QUILLFEN_DEV_KEY_PATH = @"Software\Quillfen Labs\Dev";

    [Authored] private string currentBoardID = "", currentListID = "";
    [Authored] private List<BoardData> boards = [];
    [Authored] private List<ListData> lists = [];

    public string CurrentBoardID => currentBoardID;
    public string CurrentListID => currentListID;
    public string Token => Environment.GetEnvironmentVariable(TOKEN_KEY);
    public IReadOnlyList<BoardData> Boards => boards;
    public IEnumerable<string> BoardNames => boards.Select(static b => b.name);
    public IReadOnlyList<ListData> Lists => lists;
    public IEnumerable<string> ListNames => lists.Select(static l => l.name);
    public TrelloUser User { get; set; } = new();
}
