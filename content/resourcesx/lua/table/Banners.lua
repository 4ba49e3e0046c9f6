-- The news that stands across the table, one at a time: a catch, a boss, a jackpot. What weighs more comes at once. What it cuts short, and what weighs
-- less, follows for as long as it is news.
local Sounds = require 'part/Sounds'

local Banners = {}
Banners.__index = Banners

local SECONDS, RAIN_SECONDS, GROW_SECONDS, FADE_SECONDS = 2.2, 4.4, 0.3, 0.3

-- Where the words of each look stand, and the size from which they grow.
local LOOKS = { Cheer = { 'Cheer/Words', CS.Vector3(0.2, 0.2, 1) }, Warning = { 'Warning', CS.Vector3(1, 0, 1) } }

function Banners.New(view)
    return setmetatable({ view = view, waiting = {} }, Banners)
end

-- banner: weight, title, detail and look; perhaps size, sound, seconds, whether it rains coins, and for how many seconds it stays news. One that is
-- added again may have other words.
function Banners:Add(banner)
    local current = self.current
    if banner == current then return self:Write(banner) end
    banner.old_at = Time.Now + (banner.lasts or 0)
    if current and current.weight > banner.weight then
        self.waiting[banner] = true
        return
    end
    if current then
        self:Hide()
        self.waiting[current] = true
    end
    self:Show(banner)
end

function Banners:Show(banner)
    local view, path, from = self.view, table.unpack(LOOKS[banner.look])
    local words, group = view:Find(path), view:Find(path, CS.Group)
    self.current, self.waiting[banner] = banner, nil
    self:Write(banner)
    view:SetActive(banner.look, true)
    words:KillTweens()
    words.LocalScale = from
    words:ScaleTo(banner.size or 1, GROW_SECONDS):Ease(CS.Ease.OutBack)
    group.Alpha = 1
    group:FadeTo(0, FADE_SECONDS):Delay(banner.seconds or banner.rains and RAIN_SECONDS or SECONDS):OnDone(function() self:Next() end)
    if banner.sound then Sounds.Play(banner.sound) end
    if banner.rains then view:Find('Cheer/Rain', CS.Particles):Play() end
end

function Banners:Write(banner)
    local path = LOOKS[banner.look][1]
    self.view:Write(path .. '/Title', banner.title)
    self.view:Write(path .. '/Detail', banner.detail)
end

function Banners:Hide()
    self.view:Find(LOOKS[self.current.look][1], CS.Group):KillTweens()
    self.view:SetActive(self.current.look, false)
    self.current = nil
end

function Banners:Next()
    self:Hide()
    local heaviest
    for banner in pairs(self.waiting) do
        if Time.Now > banner.old_at then
            self.waiting[banner] = nil
        elseif not heaviest or banner.weight > heaviest.weight then
            heaviest = banner
        end
    end
    if heaviest then self:Show(heaviest) end
end

return Banners
