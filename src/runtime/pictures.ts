import { MOST_DOTS } from '@contracts/pictures'

export const isTooLarge = ({ naturalWidth, naturalHeight }: HTMLImageElement) => naturalWidth * naturalHeight > MOST_DOTS

/** The app's own are small, and one that changes with a tap stays until the other has come. */
const isOwn = (image: HTMLImageElement) => image.getAttribute('src')?.startsWith('/static/')

const look = (image: HTMLImageElement) => {
  // One that the browser still has is seen at once.
  image.toggleAttribute('data-coming', !image.complete && !isOwn(image))
  if (isTooLarge(image)) image.setAttribute('data-missing', '')
}

/**
 * No picture is drawn before its size is known, since drawing begins with the first part that arrives, and one that
 * is too large never: it looks like one that fails.
 */
export const followPictures = () => {
  new MutationObserver((changes) => {
    for (const { type, target, addedNodes } of changes) {
      for (const node of type === 'attributes' ? [target] : addedNodes) {
        if (node instanceof HTMLImageElement) look(node)
        else if (node instanceof Element) node.querySelectorAll('img').forEach(look)
      }
    }
  }).observe(document, { subtree: true, childList: true, attributeFilter: ['src'] })

  for (const event of ['load', 'error']) {
    const settle = ({ target: image }: Event) => {
      if (!(image instanceof HTMLImageElement)) return
      image.removeAttribute('data-coming')
      image.toggleAttribute('data-missing', event === 'error' || isTooLarge(image))
    }
    document.addEventListener(event, settle, { capture: true })
  }
}
