-- Numbers, times and other people's words as a player reads them.
local Words = {}

local MINUTE, HOUR, DAY = 60, 3600, 86400
local LONGEST = 1000

-- 1,284,500
function Words.Number(value)
    local sign, digits = ('%d'):format(math.floor(value)):match('(-?)(%d+)')
    return sign .. digits:reverse():gsub('(%d%d%d)', '%1,'):gsub(',$', ''):reverse()
end

-- The same where there is little room: 99,999, 128K, 1.2M. It never shows more than there is.
function Words.Short(value)
    if value < 100000 then return Words.Number(value) end
    local unit, letter = 1000, 'K'
    if value >= 1000000000 then unit, letter = 1000000000, 'B' elseif value >= 1000000 then unit, letter = 1000000, 'M' end
    local whole, tenth = value // unit, value % unit * 10 // unit
    return Words.Number(whole) .. (whole < 100 and tenth > 0 and ('.%d'):format(tenth) or '') .. letter
end

-- An amount of gold. The servers count it in a unit of their own.
function Words.Gold(amount)
    return CS.NylLuaUtils.GetMoneyText(math.floor(amount))
end

function Words.ShortGold(amount)
    return Words.Short(math.floor(amount / CS.NylLuaUtils.GetCurrencyRatio()))
end

-- 1 play, 2 plays
function Words.Several(count, thing)
    return Words.Number(count) .. ' ' .. thing .. (count == 1 and '' or 's')
end

-- Seconds since 1970 by the server's clock.
function Words.Now()
    return CS.NylLuaUtils.GetServerTimeStamp()
end

-- Also of a time that is none, or has no end.
local function span(seconds)
    return seconds > 0 and math.min(seconds, 9999 * DAY) or 0
end

-- 2d 4h, 3h 05m, 4:09
function Words.TimeLeft(seconds)
    seconds = math.ceil(span(seconds))
    if seconds >= DAY then return ('%dd %dh'):format(seconds // DAY, seconds % DAY // HOUR) end
    if seconds >= HOUR then return ('%dh %02dm'):format(seconds // HOUR, seconds % HOUR // MINUTE) end
    return ('%d:%02d'):format(seconds // MINUTE, seconds % MINUTE)
end

-- How long ago a time of the server's clock is.
function Words.Ago(time)
    local seconds = math.floor(span(Words.Now() - time))
    if seconds < MINUTE then return 'just now' end
    if seconds < HOUR then return ('%d min ago'):format(seconds // MINUTE) end
    if seconds < DAY then return ('%d h ago'):format(seconds // HOUR) end
    return Words.Several(seconds // DAY, 'day') .. ' ago'
end

-- Why the server has refused, by its error code.
function Words.Refusal(ret)
    local key, dict = 'ErrCode' .. ret, CS.NylConfigProvider.Dict
    return dict:GetConf(key) and dict:Get(key) or ('This did not work (error %d).'):format(ret)
end

function Words.Trim(text)
    return text:match('^%s*(.-)%s*$')
end

-- Another's text on one line, and of at most so many letters.
function Words.Line(text, most)
    text = tostring(text or ''):gsub('[\0-\31\127]', ' ')
    local beyond = utf8.offset(text, (most or LONGEST) + 1)
    return beyond and beyond <= #text and text:sub(1, beyond - 1) .. '…' or text
end

-- The same to stand within a sentence of ours, where tags and links count: none of its own is one any longer.
function Words.Plain(text, most)
    return (Words.Line(text, most or 40):gsub('<([%a/])', '‹%1'):gsub('<$', '‹'))
end

return Words
