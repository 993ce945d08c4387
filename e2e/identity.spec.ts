import type { Locator, Page } from '@playwright/test'
import { expect, test } from './fixtures'

const picture = 'public/static/img/common/logo2.png'

const choose = async (page: Page, slot: Locator) => {
  await slot.click()
  const chooser = page.waitForEvent('filechooser')
  await page.getByText('相册选择').click()
  await (await chooser).setFiles(picture)
}

test('somebody becomes a member, proves their name at the second try, and is a verified host', async ({ context, page, server }) => {
  await server.signIn(context, '13800000004')
  const front = page.locator('.page:not([inert])')
  const review = page.getByRole('form', { name: '本地审核' })
  await page.goto('/pages/my/setting/authMaster/index')
  const member = front.getByRole('button', { name: 'Zorvi会员' })
  await member.click()
  await front.getByRole('button', { name: /^购买并激活Zorvi卡 ￥\d/ }).click()
  await page.getByRole('button', { name: '去支付' }).click()

  const fillName = async () => {
    await front.getByPlaceholder('请输入真实姓名').fill('陈一粟')
    await front.getByPlaceholder('请输入正确的证件号码').fill('11010519491231002x')
    await front.getByRole('button', { name: '下一步' }).click()
    await expect(front.getByText('正反面')).toBeVisible()
  }
  const sendCard = async (button: string) => {
    await choose(page, front.getByRole('button', { name: '身份证正面' }))
    await choose(page, front.getByRole('button', { name: '身份证反面' }))
    await front.getByRole('button', { name: button }).click()
    await expect(front.getByText('您提交的身份证明正在审核中')).toBeVisible()
  }
  await expect(front.getByText('2.提交认证')).toBeVisible()
  await fillName()
  // Neither name nor number stands in the address, and a reload still knows them.
  await expect(page).toHaveURL(/authId\/upload$/)
  await page.reload()
  await sendCard('下一步')
  await review.getByRole('button', { name: '拒绝' }).click()
  await review.getByLabel('原因').fill('照片反光')
  await review.getByRole('button', { name: '拒绝' }).click()
  await expect(front.getByText('未通过原因: 照片反光')).toBeVisible()

  await front.getByRole('button', { name: '重新认证' }).click()
  await fillName()
  await sendCard('提交')
  await review.getByRole('button', { name: '通过' }).click()
  await expect(front.getByRole('heading', { name: '陈一粟' })).toBeVisible()

  // Back past both forms, to the page that knows the next step.
  await front.getByRole('button', { name: '返回' }).click()
  await member.click()
  await choose(page, front.getByRole('button', { name: '手持身份证照片' }))
  await front.getByRole('button', { name: '提交' }).click()
  await expect(front.getByText('您提交的身份证明正在审核中')).toBeVisible()
  await review.getByRole('button', { name: '通过' }).click()
  await expect(front.getByText('认证是什么?')).toBeVisible()
  await expect(front.getByText('3.Velmora审核')).toBeHidden()
})
