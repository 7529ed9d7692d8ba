module.exports = () => globalThis.closeServer();
