import { MOST_DOTS } from '@contracts/pictures'

export const isTooLarge = ({ naturalWidth, naturalHeight }: HTMLImageElement) => naturalWidth * naturalHeight > MOST_DOTS

/** One that is too large looks like one that fails. */
const settle = (image: HTMLImageElement, isMissing: boolean) => {
  image.removeAttribute('data-coming')
  image.toggleAttribute('data-missing', isMissing)
}

const wait = (image: HTMLImageElement) => {
  // One that the browser still has is seen at once.
  if (!image.complete) image.setAttribute('data-coming', '')
  else if (isTooLarge(image)) settle(image, true)
}

/** Keeps all pictures hidden until their size is known: drawing begins with the first part that arrives. */
export const followPictures = () => {
  const look = (node: Node) => {
    if (node instanceof HTMLImageElement) wait(node)
    else if (node instanceof Element) node.querySelectorAll('img').forEach(wait)
  }
  new MutationObserver((changes) => {
    for (const { type, target, addedNodes } of changes) {
      if (type === 'attributes') look(target)
      else addedNodes.forEach(look)
    }
  }).observe(document, { subtree: true, childList: true, attributeFilter: ['src'] })

  for (const event of ['load', 'error']) {
    const end = ({ target }: Event) => {
      if (target instanceof HTMLImageElement) settle(target, event === 'error' || isTooLarge(target))
    }
    document.addEventListener(event, end, { capture: true })
  }
}
