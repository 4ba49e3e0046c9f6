namespace Oxnyl.Server;

/// <summary>Why a request is refused: the number of the text that the client shows. A feature has an enumeration of its own for what only it refuses.</summary>
public enum GameError
{
    NoSuchRole = 101,
    NoSuchScene,
    TooPoorForRoom,
    AllSeatsTaken,
    NotEnoughGold,
    NotEnoughGems,
    NoSuchItem,
    BagFull,
    AlreadyCollected,
    TooSoon,
    NotAllowed,
    WrongAmount,
    NotEnoughMoney,
    NoRight,
    NotThere,
}
