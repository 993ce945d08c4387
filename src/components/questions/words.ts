/** What the questions to a party's host and those to a wish's owner are called; where two, that of a question and that of an answer. */
export const words = {
  party: {
    count: '人提问',
    none: '暂无问答',
    ask: '问问局主',
    question: '问：',
    answer: '答：',
    placeholder: ['请描述您的问题', '请输入您的回答'],
    done: ['提交成功', '提交成功'],
    /** Of fewer characters nothing is sent. */
    least: 5,
    tooShort: ['好问题不能少于五个字哦', '好问题不能少于五个字哦'],
  },
  talk: {
    count: ' 个提问',
    none: '留言',
    ask: '问问TA',
    question: '问: ',
    answer: '答:',
    placeholder: ['请描述您的问题', '请描述您的问题'],
    done: ['提问成功', '回复成功'],
    least: 1,
    tooShort: ['请描述您要提问的内容', '请描述您要回复的内容'],
  },
}

export type Asked = keyof typeof words
