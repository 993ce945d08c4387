import { h, Transition, TransitionGroup, type FunctionalComponent, type TransitionGroupProps, type TransitionProps } from 'vue'

const isWanted = () => !window.matchMedia?.('(prefers-reduced-motion: reduce)')?.matches

/** Lets what opens and closes move. For people who want no motion it is there, or gone, at once. */
export const Motion: FunctionalComponent<TransitionProps> = (props, { slots }) =>
  h(Transition, { ...props, css: isWanted() }, slots)

/** The same for the rows of a list. */
export const MotionGroup: FunctionalComponent<TransitionGroupProps> = (props, { slots }) =>
  h(TransitionGroup, { ...props, css: isWanted() }, slots)

// Whatever a transition takes is handed on.
Motion.inheritAttrs = MotionGroup.inheritAttrs = false
