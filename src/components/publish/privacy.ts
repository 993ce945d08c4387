/** Who sees what is published in a community. */
export const communityPrivacy = [
  { title: '公开', tip: '（社群内及公共区域可见）', key: 'public' },
  { title: '非公开', tip: '（仅社群内可见）', key: 'community-can' },
  { title: '私密', tip: '（仅参与者在个人的活动管理列表可见）', key: 'private' },
]
