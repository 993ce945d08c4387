import { getPages, useEvent, usePage } from '@/runtime'

/** Hears what was bought with tickets. Of several open parties only the one to which the buyer goes back answers. */
export const useBought = <T>(event: 'joinSucess' | 'groupSucess', answer: (bought: T) => void) => {
  const page = usePage()
  useEvent<T>(event, (bought) => {
    const nearest = getPages().findLast(({ route }) => route === page.route)
    if (!nearest || nearest === page) answer(bought)
  })
}
