/** Whether a community doesn't want its content shared. Its flag comes as a number or as text. */
export const forbidsSharing = (community?: { shareState?: number | string } | null) =>
  String(community?.shareState) === '0'
