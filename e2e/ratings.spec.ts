import type { Page } from '@playwright/test'
import { expect, test } from './fixtures'

const picture = {
  name: 'a.png',
  mimeType: 'image/png',
  buffer: Buffer.from('iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==', 'base64'),
}

test('a guest rates a party that is over, and the host answers in kind', async ({ browser, baseURL, server }) => {
  const { partyId } = await server.enter<{ partyId: string }>('attended')
  const person = async (phone: string) => {
    const context = await browser.newContext({ baseURL })
    await server.signIn(context, phone)
    const page = await context.newPage()
    await page.goto(`/pages/party/index?partyId=${partyId}`)
    await page.getByRole('tab', { name: '评价', exact: true }).click()
    return page
  }
  const submit = async (page: Page, text: string) => {
    await page.getByPlaceholder('请尽情来评价吧').fill(text)
    await page.getByRole('button', { name: '提交' }).click()
    await expect(page.getByText('是否提交评价')).toBeVisible()
    await page.getByRole('button', { name: '确定' }).click()
  }

  const guest = await person('13900000002')
  await guest.getByRole('button', { name: '对局评价' }).click()
  await guest.getByRole('button', { name: '4星' }).first().click()
  await guest.getByRole('button', { name: '第2张图片' }).click()
  const chooser = guest.waitForEvent('filechooser')
  await guest.getByText('相册选择').click()
  await (await chooser).setFiles(picture)
  // A question changes its mind about nothing.
  await guest.getByPlaceholder('请尽情来评价吧').fill('汤')
  await guest.getByRole('button', { name: '提交' }).click()
  await guest.getByRole('button', { name: '取消' }).click()
  await submit(guest, '汤很好喝 <3')
  await expect(guest.getByText('评价成功')).toBeVisible()
  await expect(guest.getByRole('button', { name: '评价完成' })).toBeVisible()
  await expect(guest.getByText('1人评价')).toBeVisible()

  const host = await person('13900000001')
  await host.getByText('1人评价').click()
  await expect(host.getByText('汤很好喝 <3')).toBeVisible()
  await expect(host.getByRole('img', { name: '4星' }).first()).toBeVisible()
  await expect(host.getByRole('button', { name: '查看第1张图片' })).toBeVisible()
  await host.goBack()

  await host.getByRole('button', { name: '对成员评价' }).click()
  await host.getByRole('button', { name: '评价', exact: true }).click()
  await expect(host.getByText('请选择对象')).toBeVisible()
  await host.getByRole('button', { name: '选择客人小周' }).click()
  await host.getByRole('button', { name: '评价', exact: true }).click()
  await host.getByRole('button', { name: '守时' }).click()
  await submit(host, '来得最早')
  await expect(host.getByText('已评价')).toBeVisible()

  await guest.getByRole('link', { name: /^场次1/ }).click()
  await guest.getByText('守时 X1').click()
  await expect(guest.getByText('来得最早')).toBeVisible()
})
