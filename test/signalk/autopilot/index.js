// Signal K plugin that simulates an autopilot: it carries out each command after a moment. It refuses "wind", like an autopilot
// without a wind vane.
module.exports = (app) => ({
  id: 'test-autopilot',
  name: 'Test autopilot',
  schema: () => ({}),
  start() {
    const take = (path, refuses) => {
      app.registerPutHandler('vessels.self', path, (_context, _path, value, done) => {
        setTimeout(() => {
          if (refuses(value)) return done({ state: 'COMPLETED', statusCode: 400, message: 'No wind vane' });
          app.handleMessage('test-autopilot', { updates: [{ values: [{ path, value }] }] });
          done({ state: 'COMPLETED', statusCode: 200 });
        }, 300);
        return { state: 'PENDING' };
      });
    };
    take('steering.autopilot.state', (value) => value === 'wind');
    take('steering.autopilot.target.headingTrue', () => false);
  },
  stop() {},
});
