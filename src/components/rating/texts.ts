/**
 * Hint texts: one asks for details and pictures with a complaint, the other invites reviews.
 */
export const complaintTip = '为了帮助相关工作人员尽快处理，可补充详细的说明内容，并以图片的方式佐证。'
export const reviewTip = '为了让大家能更好的了解“我”，请尽情来评价吧'
