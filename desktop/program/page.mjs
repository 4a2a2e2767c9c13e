// The page of the test program: what a test asks a page to try, by name.

document.documentElement.dataset.module = 'loaded'

const answers = { read: () => 'read', refused: () => 'refused' }
const readFrom = (url) => fetch(url).then(answers.read, answers.refused)
const soon = (answer) => Promise.race([answer, new Promise((resolve) => setTimeout(resolve, 500, 'refused'))])

Object.assign(globalThis, { heard: [], reach, widthOfImage, noteFiles, subscribe })

/** All ways by which a page may try to get at a host or at a file of the user. */
async function reach({ host, file }) {
  return {
    ownFile: await readFrom('page.mjs'),
    foreignFile: await readFrom(file),
    web: await readFrom(`http://${host}/`),
    socket: await openSocket(`ws://${host}/`),
    worker: await soon(askWorker((url) => new Worker(url), file)),
    sharedWorker: await soon(askWorker((url) => new SharedWorker(url).port, file)),
    sandboxedFrame: await soon(askSandboxedFrame(file)),
    popup: await openPopup(file),
  }
}

function openSocket(url) {
  return new Promise((resolve) => {
    const socket = new WebSocket(url)
    socket.onopen = () => resolve('read')
    socket.onerror = () => resolve('refused')
  })
}

function askWorker(start, file) {
  return new Promise((resolve) => {
    try {
      const worker = start(new URL(`reader.mjs?${file}`, location.href).href)
      worker.onmessage = ({ data }) => resolve(data)
    } catch {
      resolve('refused')
    }
  })
}

function askSandboxedFrame(file) {
  const frame = document.createElement('iframe')
  frame.sandbox.add('allow-scripts')
  frame.src = `reader.html?${file}`
  document.body.append(frame)
  return new Promise((resolve) => addEventListener('message', ({ data }) => resolve(data), { once: true }))
}

async function openPopup(file) {
  const opened = window.open(file)
  await new Promise((resolve) => setTimeout(resolve, 300))
  return !opened || opened.closed ? 'refused' : 'read'
}

/** 0 when there is none to show. */
function widthOfImage(url) {
  return new Promise((resolve) => {
    const image = new Image()
    image.onload = () => resolve(image.naturalWidth)
    image.onerror = () => resolve(0)
    image.src = url
  })
}

/** Notes the paths of the files that the user chooses or drops, at the moment when the page hears of them. */
function noteFiles() {
  const note = ({ type }, files) => heard.push([type, ...[...files].map((file) => program.getPathForFile(file))])
  const input = document.querySelector('#file')
  input.addEventListener('change', (event) => note(event, input.files))
  document.body.addEventListener('dragover', (event) => event.preventDefault())
  document.body.addEventListener('drop', (event) => note(event, event.dataTransfer.files))
}

/** Notes all messages, and the first one a second time, by a subscription that then ends. */
function subscribe(channel) {
  const stop = program.listen(channel, (text) => {
    heard.push(`once ${text}`)
    stop()
  })
  program.listen(channel, (text) => heard.push(text))
}
