/*
 * Numbers the reasons why a mail request is refused, from 201.
 */
namespace Oxnyl.Server;

public enum MailError
{
    Gone = 201,
    StillAttached,
}
