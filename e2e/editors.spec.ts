/*
 * Browser tests of the block editor, the rich-text editor and the contact picker, mostly through a
 * gallery page that shows them. Each test starts signed in. The editors are opened above another
 * page so that going back can be tried, and uploads are passed on, refused or held by routes on
 * the storage address. The last group but one replaces the gallery by a fake native app, whose
 * messages to and from the page are recorded and sent by the tests.
 */
import type { Page } from '@playwright/test'
import { expect, test } from './fixtures'

/**
 * Relative paths, so the tests have to run from the project's root.
 */
const pictures = ['logo', 'article', 'phone'].map((name) => `public/static/${name}.png`)

const openGallery = async (page: Page, part: string) => {
  await page.goto(`/pages/gallery/index?part=${part}`)
  return page.locator(`[data-section=${part}]`)
}

/** Opens the gallery from another page: there is somewhere to go back to. */
const openBelow = async (page: Page) => {
  await page.goto('/pages/textImageEdit/edit/index')
  // `void` keeps `evaluate` from waiting for the navigation's own result.
  await page.evaluate(() => void window.velmora.go.navigateTo('/pages/gallery/index?part=editors'))
  return page.locator('[data-section=editors]')
}

/**
 * Listening and clicking start together, so the chooser can't open unheard.
 */
const pickPictures = async (page: Page, button: ReturnType<Page['getByText']>, files = pictures) => {
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), button.click()])
  await chooser.setFiles(files)
}

/** The storage takes the first pictures only. */
const failAfter = async (page: Page, count: number) => {
  // Refused uploads count too. With a `count` of 1 the first goes through and the second and third
  // fail; with 0 all fail. A function is returned because the number still grows after this call.
  let uploads = 0
  await page.route('**/local/oss/', (route) => (++uploads > count ? route.abort() : route.continue()))
  return () => uploads
}

// Picking asks for the camera too.
test.use({ permissions: ['camera'] })

// The session belongs to the context, so it is there before a test opens its first page.
test.beforeEach(({ server, context }) => server.signIn(context, '13800000003'))

test.describe('the block editor', () => {
  test.beforeEach(async ({ page }) => {
    const section = await openBelow(page)
    await section.getByRole('button', { name: '编辑模块' }).click()
  })

  const cards = (page: Page) => page.locator('.card')
  // The index names the card after which something is added: what is added at 0 is found as
  // `nth(1)` below.
  const add = (page: Page, index: number) => page.getByRole('button', { name: '在此添加' }).nth(index).click()

  test('puts texts and pictures where they are wanted, and keeps them', async ({ page }) => {
    await add(page, 0)
    await pickPictures(page, page.getByText('图片', { exact: true }))
    // Three cards were there, and the pick brings three pictures.
    await expect(cards(page)).toHaveCount(6)
    await expect(page.getByText('添加模块')).toBeHidden()

    // Characters that HTML would treat as markup, with a tab and a line break, must come out as
    // they were typed.
    const typed = '带上\t"身份证" <重要> & \'雨衣\'\n谢谢'
    await add(page, 0)
    await page.getByRole('button', { name: '文字', exact: true }).click()
    await page.getByPlaceholder('请填写正文').fill(typed)
    // `last` takes the button of the text sheet, which lies above the editor with a save button of
    // its own.
    await page.getByRole('button', { name: '保存' }).last().click()
    await expect(cards(page).nth(1)).toContainText(typed)

    // Rewriting shows what was typed; an empty text leaves the block as it is.
    await cards(page).nth(1).getByRole('button', { name: '修改文字' }).click()
    // This is the strict check of tab and line break, as `toContainText` evens out whitespace.
    await expect(page.getByPlaceholder('请填写正文')).toHaveValue(typed)
    await page.getByPlaceholder('请填写正文').fill('')
    await page.getByRole('button', { name: '保存' }).last().click()
    await expect(page.getByPlaceholder('请填写正文')).toBeHidden()

    // The text goes from second to first place. That it is still there also proves that the empty
    // rewrite changed nothing.
    await cards(page).nth(1).getByRole('button', { name: '上移' }).click()
    // One entry for each card, its picture's address or else its text, so that contents and order
    // are compared together.
    const shown = () => cards(page).evaluateAll((all) => all.map((card) => card.querySelector('img')?.src ?? card.textContent))
    const before = await shown()
    expect(before[0]).toContain('身份证')
    await page.getByRole('button', { name: '保存' }).click()
    await expect(page.getByText('已保存')).toBeVisible()
    await page.getByRole('button', { name: '编辑模块' }).click()
    // The three first cards, three pictures and one text. `shown` reads once without retrying, so
    // all cards have to be there before it is called again.
    await expect(cards(page)).toHaveCount(7)
    expect(await shown()).toEqual(before)
    const widths = await page.locator('.card img').evaluateAll((all) => all.map((image) => (image as HTMLImageElement).src))
    // The set drops repeated addresses, so the cards must hold four different pictures.
    expect(new Set(widths).size).toBe(4)
  })

  test('keeps what was uploaded when a picture of a pick fails', async ({ page }) => {
    const uploads = await failAfter(page, 1)
    await add(page, 2)
    await pickPictures(page, page.getByText('图片', { exact: true }))
    await expect(page.getByText('第2张图片上传失败，前1张已添加')).toBeVisible()
    // Three cards from the start and the one picture that was stored.
    await expect(cards(page)).toHaveCount(4)
    // All three were tried: the failure of the second doesn't keep the third from being sent.
    expect(uploads()).toBe(3)
    // No mask is left over it.
    await page.getByRole('button', { name: '取消' }).click()
    await expect(page.getByText('添加模块')).toBeHidden()
  })

  test('asks before unsaved text is left', async ({ page }) => {
    await add(page, 0)
    await page.getByRole('button', { name: '文字', exact: true }).click()
    await page.getByPlaceholder('请填写正文').fill('别丢了我')
    // Going back out of the text sheet asks about the text alone; confirming puts it into a block
    // and leaves the block editor open.
    await page.goBack()
    await page.getByRole('button', { name: '确认保存' }).click()
    await expect(cards(page).nth(1)).toContainText('别丢了我')
    await expect(page.getByPlaceholder('请填写正文')).toBeHidden()

    // This time the block editor itself is left. Declining to save closes it, and the gallery
    // beneath is in front again.
    await page.goBack()
    await expect(page.getByText('是否保存本次图文编辑的内容?')).toBeVisible()
    await page.getByRole('button', { name: '不保存' }).click()
    await expect(cards(page)).toHaveCount(0)
    await expect(page.getByRole('button', { name: '编辑模块' })).toBeVisible()
  })
})

test.describe('the rich-text editor', () => {
  const sheet = (page: Page) => page.getByRole('textbox', { name: '请输入内容' })
  // Returns the saved document as the gallery shows it, not the editor. The tests compare its HTML
  // before and after saving.
  const open = async (page: Page) => {
    const section = await openBelow(page)
    await section.getByRole('button', { name: '写图文' }).click()
    await expect(sheet(page)).toBeVisible()
    return section.locator('.rich').first()
  }

  test('gives a document back as it was, and with what was written into it', async ({ page }) => {
    const shown = await open(page)
    const before = await shown.innerHTML()
    // The width belongs to the editor alone; further down, no picture of the saved document may
    // have one.
    await expect(sheet(page).locator('img[alt=图片]')).toHaveAttribute('width', '90%')
    await page.getByRole('button', { name: '保存' }).click()
    await expect(sheet(page)).toBeHidden()
    // Opening and saving without a change must give back the same HTML, character for character.
    expect(await shown.innerHTML()).toBe(before)

    await page.getByRole('button', { name: '写图文' }).click()
    await sheet(page).getByText('新手也能走').click()
    // Puts the caret behind the last words, so the pictures follow the text and don't split it.
    await page.keyboard.press('End')
    await pickPictures(page, page.getByRole('button', { name: '插入图片' }))
    // One picture of the document and three picked ones.
    await expect(sheet(page).locator('img[alt=图片]')).toHaveCount(4)
    await page.getByRole('button', { name: '加粗' }).click()
    await page.keyboard.type('山顶见')
    await page.getByRole('button', { name: '保存' }).click()
    await expect(shown.locator('img')).toHaveCount(4)
    await expect(shown.locator('img[width]')).toHaveCount(0)
    await expect(shown.locator('p').last()).toHaveText('山顶见')
    await expect(shown.locator('strong').last()).toHaveText('山顶见')
    // What was there before must be inside the new document in one unbroken piece.
    expect(await shown.innerHTML()).toContain(before)
    // A picture that didn't load has a natural width of 0, so the smallest width speaks for all of
    // them.
    const sizes = await shown.locator('img').evaluateAll((all) => all.map((image) => (image as HTMLImageElement).naturalWidth))
    expect(Math.min(...sizes)).toBeGreaterThan(0)
  })

  test('goes on as the line above it looks, in words and lists', async ({ page }) => {
    const shown = await open(page)
    const tap = (name: string) => page.getByRole('button', { name, exact: true }).click()
    // Each entry has the steps to take and the HTML to expect. Bold and centring carry over to the
    // next line, while after a heading a plain paragraph follows, without the italics. In the
    // list, b is indented below a, and c stays on the level of b.
    const ways: [string[], string][] = [
      [['清空', '加粗', '居中', 'a', 'Enter', 'b'], '<p style="text-align: center;"><strong>a</strong></p><p style="text-align: center;"><strong>b</strong></p>'],
      [['清空', '标题', '斜体', 'a', 'Enter', 'b'], '<h1><em>a</em></h1><p>b</p>'],
      [['清空', '编号列表', 'a', 'Enter', '增加缩进', 'b', 'Enter', 'c'], '<ol><li>a<ol><li>b</li><li>c</li></ol></li></ol>'],
    ]
    for (const [steps, html] of ways) {
      // `\w` covers only ASCII letters, digits and the underscore, so a and Enter are pressed as
      // keys, and the Chinese names are tapped as buttons.
      for (const step of steps) await (/^\w+$/.test(step) ? page.keyboard.press(step) : tap(step))
      await page.getByRole('button', { name: '保存' }).click()
      await expect.poll(() => shown.innerHTML()).toBe(html)
      // The editor is opened again for the next entry, whose first step clears what this one left.
      await page.getByRole('button', { name: '写图文' }).click()
    }
  })

  test('a heading that is pasted first stays one', async ({ page }) => {
    const shown = await open(page)
    await sheet(page).getByText('新手也能走').click()
    // Copies the whole document and pastes it into a new line at its end. The heading is the first
    // block of the copy and must not melt into the paragraph where the caret stands, so it is
    // expected twice.
    for (const key of ['Control+A', 'Control+C', 'Control+End', 'Enter', 'Control+V']) await page.keyboard.press(key)
    await page.getByRole('button', { name: '保存' }).click()
    await expect(shown.locator('h1')).toHaveText(['周六一起去九溪', '周六一起去九溪'])
  })

  test('loses nothing when an upload fails or the page is left by mistake', async ({ page }) => {
    const shown = await open(page)
    // From here on every upload is refused.
    await failAfter(page, 0)
    await sheet(page).getByText('新手也能走').click()
    await page.keyboard.press('End')
    await page.keyboard.type('带上相机')
    await pickPictures(page, page.getByRole('button', { name: '插入图片' }))
    await expect(page.getByText('网络连接失败')).toBeVisible()
    await expect(sheet(page)).toContainText('带上相机')

    // Typing after a tap on a picture doesn't replace it.
    await sheet(page).locator('img[alt=图片]').click()
    await page.keyboard.type('图下的字')
    // The exact match shows that the words stand in an element of their own below the picture.
    await expect(sheet(page).getByText('图下的字', { exact: true })).toBeVisible()
    await expect(sheet(page).locator('img[alt=图片]')).toHaveCount(1)

    // Where the network hangs, the way back ends the upload and not the writing.
    await page.route('**/local/oss/', () => {})
    // The route set last is asked first, so this upload isn't refused as before: it gets no answer
    // and stays open.
    await pickPictures(page, page.getByRole('button', { name: '插入图片' }))
    await expect(page.getByText('正在上传中...')).toBeVisible()
    await page.goBack()
    await expect(page.getByText('正在上传中...')).toBeHidden()

    // The arrow asks as the system's way back does.
    await page.getByRole('dialog', { name: '图文编辑' }).getByRole('button', { name: '返回' }).click()
    // The question alone must not close the editor; only its answer does.
    await expect(sheet(page)).toBeVisible()
    await page.getByRole('alertdialog').getByRole('button', { name: '保存', exact: true }).click()
    await expect(sheet(page)).toBeHidden()
    await expect(shown).toContainText('带上相机')
  })

  test('words that come without a key leave the chosen picture in its place', async ({ page, context }) => {
    await open(page)
    // Text sent through the browser's debugging protocol arrives without key events, as from
    // dictation or an input method. A defence that listens to keys alone would miss it. The
    // protocol needs a Chromium browser.
    const keyboard = await context.newCDPSession(page)
    const picture = sheet(page).locator('img[alt=图片]')
    const ways: [string, (text: string) => Promise<unknown>][] = [
      ['听写', (text) => keyboard.send('Input.insertText', { text })],
      ['手写', async (text) => {
        for (const end of [1, 2]) {
          // The composition grows by a character at a time, first 手, then 手写, before `insertText`
          // settles it.
          await keyboard.send('Input.imeSetComposition', { text: text.slice(0, end), selectionStart: end, selectionEnd: end })
        }
        await keyboard.send('Input.insertText', { text })
      }],
    ]
    for (const [text, write] of ways) {
      // The click selects the picture, and text inserted into a selection normally replaces it.
      // That is why the picture is counted afterwards.
      await picture.click()
      await write(text)
      await expect(sheet(page).getByText(text, { exact: true })).toBeVisible()
      await expect(picture).toHaveCount(1)
    }
  })

  test('uploads pasted pictures as it does picked ones', async ({ page }) => {
    const shown = await open(page)
    // The engine places helpers of its own beside pictures.
    const pictures = () => sheet(page).locator('img:not(.ProseMirror-separator)')
    await sheet(page).getByText('新手也能走').click()
    await page.keyboard.press('End')
    /** As the browser hands over what was copied: a screenshot is a file, a page's part is HTML. */
    const paste = (html?: string) => sheet(page).evaluate(async (element, given) => {
      // Draws a small picture in the page, so nothing has to be loaded for it.
      const canvas = Object.assign(document.createElement('canvas'), { width: 40, height: 30 })
      const url = canvas.toDataURL()
      const data = new DataTransfer()
      // Each PICTURE in the given HTML becomes the picture's data address.
      if (given) data.setData('text/html', given.replaceAll('PICTURE', url))
      else data.items.add(new File([await (await fetch(url)).blob()], 'image.png', { type: 'image/png' }))
      // An event made by a script pastes nothing by itself; only the editor's own handler acts on
      // it.
      element.dispatchEvent(new ClipboardEvent('paste', { clipboardData: data, bubbles: true, cancelable: true }))
    }, html)

    // The second one comes before the first is through: saving waits for both.
    const held: (() => void)[] = []
    await page.route('**/local/oss/', async (route) => {
      // Every upload stops here until the test calls its `resolve`, so the test decides when each
      // one goes on.
      await new Promise<void>((resolve) => held.push(resolve))
      await route.continue()
    })
    await paste()
    // One that can't be read takes no other with it.
    await paste('<p>出发前<img src="data:image/png;base64,AAAA"><img src="PICTURE">再看<img src="PICTURE"></p>')
    // The document has one picture and the screenshot makes 2. The pasted HTML has two readable
    // ones, whose first upload changes nothing yet: they are put in together after the second,
    // which makes 4. The unreadable one asks for no upload.
    for (const count of [2, 2, 4]) {
      // One upload waits at a time: the second paste begins its own only after the first is done.
      await expect.poll(() => held.length).toBe(1)
      await expect(page.getByText('正在上传中...')).toBeVisible()
      held.pop()!()
      await expect(pictures()).toHaveCount(count)
    }
    await expect(page.getByText('正在上传中...')).toBeHidden()
    await page.unroute('**/local/oss/')
    await expect(sheet(page)).toContainText('出发前再看')
    await page.getByRole('button', { name: '保存' }).click()
    await expect(shown.locator('img')).toHaveCount(4)
    expect(await shown.innerHTML()).not.toContain('data:')
    // `[^>]*` stays within one tag, so exactly one picture stands between the words and nothing is
    // left of the unreadable one.
    expect(await shown.innerHTML()).toMatch(/出发前<img[^>]*>再看<img/)

    // What could not be uploaded is left out, the words are not.
    await page.getByRole('button', { name: '写图文' }).click()
    await failAfter(page, 0)
    await paste('<p>下次再来<img src="PICTURE"></p>')
    await expect(page.getByText('网络连接失败')).toBeVisible()
    await expect(sheet(page)).toContainText('下次再来')
    // The four saved before, without the one that was refused.
    await expect(pictures()).toHaveCount(4)
  })
})

test.describe('inside a native app', () => {
  // The app's side of the bridge: what the page has sent, in order, and the handlers that it
  // registered by name.
  interface Host {
    sent: [string, unknown][]
    handlers: Record<string, (data: unknown) => void>
  }

  // An init script runs before the page's own scripts in every document, so the bridge is already
  // there when the page looks for it.
  test.beforeEach(({ context }) =>
    context.addInitScript(() => {
      const host: Host = { sent: [], handlers: {} }
      Object.assign(window, {
        host,
        WebViewJavascriptBridge: {
          callHandler: (name: string, data: unknown) => host.sent.push([name, data]),
          registerHandler: (name: string, handler: (data: unknown) => void) => (host.handlers[name] = handler),
        },
      })
    }),
  )

  // `splice(0)` empties the record as it reads it, so each call returns only what came since the
  // last one.
  const sent = (page: Page) => page.evaluate(() => (window as unknown as { host: Host }).host.sent.splice(0))
  // Fails if the page hasn't registered a handler of that name, so the tests wait for a sign of
  // the page before they send.
  const send = (page: Page, name: string, data: unknown) =>
    page.evaluate(([to, given]) => (window as unknown as { host: Host }).host.handlers[to as string]!(given), [name, data])

  test('the block editor exchanges its document', async ({ page }) => {
    const block = { type: 'text', data: 'a' }
    await page.goto('/pages/textImageEdit/index')
    await expect(page.getByText('图文编辑·让介绍更生动')).toBeVisible()
    expect(await sent(page)).toEqual([['appBridgeInit', 'true']])

    await send(page, 'appBridgeGetTextImg', [block, { ...block, data: 'b' }])
    await expect(page.locator('.card')).toHaveCount(2)
    // Nothing was changed yet, so going back sends the draft and asks the app to close without a
    // question. The page stays, as closing is left to the app.
    await page.getByRole('button', { name: '返回' }).click()
    // With two cards just one button of this name may exist, or the click would be ambiguous. It
    // turns a, b into b, a.
    await page.getByRole('button', { name: '下移' }).click()
    const moved = [{ ...block, data: 'b' }, block]
    // After the change, going back sends the new draft and puts a question. Cancelling it tells
    // the app that the page stays open.
    await page.getByRole('button', { name: '返回' }).click()
    await page.getByRole('button', { name: '取消' }).click()
    await expect(page.getByRole('alertdialog')).toBeHidden()
    expect(await sent(page)).toEqual([
      ['appBridgeSaveDraft', [block, { ...block, data: 'b' }]],
      ['appBridgeClose', 'true'],
      ['appBridgeSaveDraft', moved],
      ['appBridgeCancelClose', 'true'],
    ])
    await page.getByRole('button', { name: '保存' }).click()
    expect(await sent(page)).toEqual([['appBridgeSaveTextImg', moved]])
  })

  test('the rich-text editor leaves pictures to the app, and the page only after the answer', async ({ page }) => {
    await page.goto('/pages/textImageEdit/index_new')
    const sheet = page.getByRole('textbox', { name: '请输入内容' })
    await expect(sheet).toBeVisible()
    await send(page, 'appBridgeGetTextImg', { action: 'html', data: '<p>a</p>' })
    await expect(sheet).toHaveText('a')
    // Instead of a file chooser the page sends `appBridgeGetImage`; the pictures come back through
    // the same handler as the document, told apart by `action`.
    await page.getByRole('button', { name: '插入图片' }).click()
    const images = [{ url: '/static/logo.png' }, { url: '/static/phone.png' }]
    await send(page, 'appBridgeGetTextImg', { action: 'uploadImage', data: images })
    await expect(sheet.locator('img[alt=图片]')).toHaveCount(2)

    await page.getByRole('button', { name: '返回' }).click()
    await expect(page.getByText('是否保存本次图文编辑的内容?')).toBeVisible()
    await expect(sheet).toBeVisible()
    await page.getByRole('button', { name: '确定' }).click()
    await expect(sheet).toBeHidden()
    const messages = await sent(page)
    // The draft goes out before the pictures are asked for, so it holds only the paragraph.
    // Messages between these three and the last are left open.
    expect(messages.slice(0, 3)).toEqual([
      ['appBridgeInit', 'true'],
      ['appBridgeSaveDraft', '<p>a</p>'],
      ['appBridgeGetImage', ''],
    ])
    const [name, html] = messages.at(-1)!
    expect(name).toBe('appBridgeSaveTextImg')
    // The pictures must be saved in the order in which the app gave them.
    expect(html).toMatch(/logo\.png.*phone\.png/)
  })

  test('a rich text is shown and tells its height', async ({ page }) => {
    await page.goto('/pages/textImageEdit/view/index')
    await expect.poll(() => sent(page)).toEqual([['appBridgeInit', 'true']])
    await send(page, 'appBridgeGetTextView', '<p>a</p><img src="/static/logo.png" width="100" height="100">')
    // Looks at the length without emptying the record, so the message is still there for `sent`
    // below.
    await expect.poll(() => page.evaluate(() => (window as unknown as { host: Host }).host.sent.length)).toBe(1)
    const [[name, size]] = (await sent(page)) as [[string, string]]
    expect(name).toBe('appBridgeViewHeight')
    // The height comes as JSON. The picture alone is 100 high, so with the paragraph above it the
    // total must be more.
    expect(JSON.parse(size).height).toBeGreaterThan(100)
  })
})

test('contacts are chosen one by one or all at once', async ({ page }) => {
  const section = await openGallery(page, 'contacts')
  await section.getByRole('button', { name: '选多位联系人' }).click()
  await expect(section.getByRole('checkbox', { name: '阿姨' })).toBeVisible()
  // `count` doesn't wait, so one contact has to be visible before the boxes are counted.
  const all = await section.getByRole('checkbox').count()
  await section.getByRole('checkbox', { name: '阿姨' }).click()
  await section.getByRole('checkbox', { name: 'Amy' }).click()
  await expect(section.getByText('完成 (2)')).toBeVisible()
  // Starting from two chosen contacts, two taps must end with everybody chosen and not with
  // nobody.
  await section.getByRole('button', { name: '全选' }).click()
  await section.getByRole('button', { name: '全选' }).click()
  await expect(section.getByText(`完成 (${all})`)).toBeVisible()
  await section.getByRole('button', { name: '取消' }).click()

  await section.getByRole('button', { name: '选一位联系人' }).click()
  await section.getByRole('radio', { name: '阿姨' }).click()
  // Choosing Amy replaces the first choice, so hers is the name shown at the end.
  await section.getByRole('radio', { name: 'Amy' }).click()
  await section.getByRole('button', { name: '完成' }).click()
  await expect(page.getByText('Amy', { exact: true })).toBeVisible()
})
