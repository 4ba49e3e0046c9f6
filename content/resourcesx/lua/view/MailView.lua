local Goods, Player, Popup = require 'part/Goods', require 'part/Player', require 'part/Popup'
local Window, Words = require 'part/Window', require 'part/Words'

local MailView = {}

local PAGE_SIZE, MOST_SHOWN_THINGS = 20, 7
local CAN_TAKE, TAKEN = CS.ZqMailItemState.CanAcquire.Value, CS.ZqMailItemState.Acquired.Value

local function fill_row(cell, mail)
    cell:WritePlain('Title', mail.title)
    cell:Write('Time', Words.Ago(mail.arrived))
    cell:Mark('Icon/New', not mail.is_read)
    cell:SetActive('Gift', mail.state == CAN_TAKE)
end

function MailView:OnInit()
    self.panel = Window.New(self, 'Mail', { money = true })
    self.letter = self.panel:At('Letter/Open')
    self.list = self.panel:List('List', fill_row, {
        empty = 'Your mailbox is empty. News and gifts will arrive here.',
        key = 'guid',
        choose = function(mail) self:Open(mail) end,
    })
    self.pager = self.panel:Pager('Pager', function(page) self:Turn(page) end)
    self.pager:SetNeeded(false, self.panel:Find('List'))
    self:Hear('GetMailListPaged', self.OnPage)
    self:Hear('MailReadContent', self.OnContent)
    self:Hear('MailAcquireItems', self.OnTaken)
    self:Hear('MailDelete', self.OnDeleted)
    self:Hear('NewMailRecieved', self.Renew)
end

function MailView:OnShow()
    self.open, self.wanted_page = nil, 1
    self.list:Choose()
    self:ShowLetter()
end

function MailView:Fetch()
    Player.Avatar():GetMailListPaged((self.wanted_page - 1) * PAGE_SIZE, PAGE_SIZE)
end

function MailView:Turn(page)
    self.wanted_page = page
    self:Renew()
end

function MailView:OnPage(start, mails, total)
    local pages = math.max(1, (total + PAGE_SIZE - 1) // PAGE_SIZE)
    -- The last mail of the last page is gone.
    if self.wanted_page > pages then return self:Turn(pages) end
    local rows = {}
    for _, mail in ipairs(mails) do
        rows[#rows + 1] = {
            guid = mail.MailGuid, title = mail.MailTitle, arrived = mail.RecieveTime, expires = mail.ExpireTime,
            state = mail.ItemState, is_read = mail.HaveRead,
        }
    end
    local page = start // PAGE_SIZE + 1
    self.pager:SetNeeded(pages > 1, self.panel:Find('List'))
    self.list:Show(rows)
    if page ~= self.pager.page then
        self.open = nil
        self.list:Reveal(1)
    end
    self.pager:Show(page, pages)
    -- A letter that new mail has moved to the next page stays open.
    self.open = self.list.chosen or self.open
    if not self.open then self.list:Choose(1) end
    self:ShowLetter()
end

function MailView:Shows(guid)
    return self.open ~= nil and self.open.guid == guid
end

function MailView:Open(mail)
    if self:Shows(mail.guid) then return end
    self.open, self.text, self.things = mail, nil, {}
    self.letter:Find('Paper/Words'):SetAnchPos(0, 0)
    self:ShowLetter()
    Player.Avatar():MailReadContent(mail.guid)
end

function MailView:OnContent(guid, text, items)
    if not self:Shows(guid) then return end
    self.open.is_read, self.text, self.things = true, text, Goods.Things(items, 'ItemCount')
    self.list:Refresh()
    self:ShowLetter()
end

function MailView:OnTaken(guid)
    if not self:Shows(guid) then return end
    self.open.state = TAKEN
    self.list:Refresh()
    self:ShowLetter()
end

function MailView:OnDeleted(guid)
    if self:Shows(guid) then self.open = nil end
end

function MailView:ShowLetter()
    local mail, things, letter = self.open, self.things, self.letter
    letter:SetActive('', mail)
    self.panel:SetActive('Letter/None', not mail and #self.list.rows > 0)
    if not mail then return end
    letter:WritePlain('Title', mail.title)
    letter:Write('Time', ('Arrived %s  ·  kept for %s'):format(Words.Ago(mail.arrived), Words.TimeLeft(mail.expires - Words.Now())))
    letter:Write('Paper/Words', self.text or '')
    local shown = #things > MOST_SHOWN_THINGS and MOST_SHOWN_THINGS - 1 or #things
    letter:Items('Attached', table.move(things, 1, shown, 1, {}))
    letter:Write('More', shown < #things and ('and %d more'):format(#things - shown) or '')
    letter:Find('Attached', CS.Group).Alpha = mail.state == TAKEN and 0.4 or 1
    letter:SetActive('Take', mail.state == CAN_TAKE or mail.state == TAKEN)
    letter:Button('Take', mail.state == TAKEN and 'TAKEN' or 'TAKE', mail.state == CAN_TAKE and self.text and function()
        Player.Avatar():MailAcquireItems(mail.guid)
    end)
    letter:Button('Delete', 'DELETE', mail.state ~= CAN_TAKE and function()
        Popup.Sure('Delete mail', 'This mail will be gone for good.', 'DELETE', function() Player.Avatar():MailDelete(mail.guid) end)
    end)
end

return MailView
