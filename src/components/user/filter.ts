import type { PeopleFilter } from '@/api/filters'

/** Which people a list shows; the name of their home is only for reading. */
export interface ChosenPeople extends PeopleFilter {
  city?: string
}

/** The slider's last step stands for everybody of 40 and older. */
export const ages = { min: 18, max: 41 }

/** What narrows nothing isn't sent. */
export const withoutDefaults = ({ sex, ageMin, ageMax, city, regionId }: ChosenPeople): ChosenPeople => ({
  ...(sex && { sex }),
  ...(ageMin && Number(ageMin) !== ages.min && { ageMin }),
  ...(ageMax && Number(ageMax) !== ages.max && { ageMax }),
  ...(city && { city }),
  ...(regionId && { regionId }),
})

const last = ages.max - 1

export const ageText = (from: number, to: number) => `${Math.min(from, last)} - ${to > last ? `${last}+` : to}`
