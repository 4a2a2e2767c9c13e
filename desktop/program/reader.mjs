// A worker, which tells whether it can read the file that its address names.

const tell = (answer) => () => postMessage(answer)
fetch(location.search.slice(1)).then(tell('read'), tell('refused'))
