/**
 * How many characters each kind of text may have that people write. Fields take no more, and the server and the chat
 * service refuse what comes longer all the same.
 */
export const longest = {
  nickname: 12,
  occupation: 20,
  school: 60,
  introduction: 300,
  /** As an identity card has it. */
  legalName: 10,

  communityName: 12,
  communityTitle: 5,
  /** How somebody presents themselves in a community. */
  alias: 16,
  signature: 15,
  cardIntroduction: 5000,
  cardOffer: 1500,

  subject: 30,
  website: 50,
  streetNumber: 300,
  highlight: 300,
  /** What guests should know beforehand. */
  remark: 3000,
  ticketKind: 12,
  ticketDescription: 150,
  tag: 9,
  teamName: 10,

  /** A sign-up form. */
  formQuestion: 8,
  formTip: 15,
  formName: 12,
  formWeixin: 19,
  formAnswer: 500,

  /** Of an article, or a link that is pinned or shown. */
  title: 32,
  link: 2000,
  linkTitle: 500,
  post: 3000,
  forward: 300,
  comment: 1000,
  reply: 150,

  question: 50,
  /** A rating, a complaint, a notice, a message to many. */
  note: 300,
  reason: 200,

  /** A chat room or a group. */
  groupName: 20,
  roomDescription: 3000,
  message: 5000,

  /** One text between the pictures of a description. */
  paragraph: 3000,
  /** With its tags. */
  richText: 200_000,
} as const
