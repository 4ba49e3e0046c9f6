/*
 * Names the refusals of the goal and reward features, numbered on from 801 in order; a member put
 * in between would renumber those after it.
 */
namespace Oxnyl.Server;

public enum GoalError
{
    NotOffered = 801,
    NotDone,
    NoSuchTitle,
    LevelTooLow,
    ElementLocked,
    ElementOpen,
    ElementGrown,
    ElementTooYoung,
    ElementAwake,
    SignedIn,
    NothingMissed,
    NotBankrupt,
    VipTooLow,
    WrongGiftCode,
    UsedGiftCode,
    Drawn,
    WrongPhone,
    WrongCode,
    WrongIdentity,
    AlreadyBound,
    WrongIntroducer,
    ComeTomorrow,
}
