/*
 * Names the refusals of the shop features, numbered on from 601 in order, so inserting a member
 * shifts those after it.
 */
namespace Oxnyl.Server;

public enum ShopError
{
    NotOnOffer = 601,
    EnvelopeNotFull,
    ExchangedEnough,
    VipTooLow,
    NoPrivilege,
    NoSuchOrder,
    UnfitName,
    NameTaken,
    NoPhones,
}
