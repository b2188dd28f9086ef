/** How to find direction and position without instruments, and what the drawings show. */
export const emergencyHelp = {
  howTo: {
    sun: [
      'Turn the boat until the sun stands at the bearing shown here: the bow’s angle to the sun then gives any course. The bearing changes, fastest around noon, so look again every ten minutes.',
      'At local noon the sun bears exactly south or north. At sunrise and sunset it stands at the two bearings shown.',
      'Without this program: the tip of a stick’s shadow moves from west to east, and the shortest shadow lies exactly north and south.',
    ],
    compass: [
      'Point the bow at the sun, or sight it over the compass, best while it stands low. Shade your eyes. Enter what the compass shows.',
      'What remains after the variation is the deviation: the iron on board. It differs from heading to heading, so check it on the course that you steer.',
      'No sun? Drop something that floats, sail away from it on one heading and back on the opposite one. If the opposite heading doesn’t bring you back in calm water, the compass is wrong by half the difference.',
    ],
    lat: [
      'Noon sun: begin well before noon, measure the height again and again, and take the greatest. Never look into the sun: use a shadow, where equal lengths of stick and shadow mean 45°.',
      'Polaris: its height above the horizon is the latitude. A fist at arm’s length is about 10° wide, a little finger about 1°.',
      'South of the equator use the noon sun. The Southern Cross gives south, not latitude.',
    ],
    lng: [
      'The sun seems to stand still at noon. Note the time at one height in the morning, and again when the sun has sunk to the same height in the afternoon: noon is the middle.',
      'The watch must be right, and you must know how far it is from UTC. One minute is a quarter of a degree, up to 15 miles.',
    ],
    range: [
      'What you see first of a coast is its top. If you know its height, the distance shown here is where it comes over the horizon.',
      'A cloud that stands still while others drift often marks an island that is still below the horizon.',
    ],
    dr: [
      'Write down course, speed and time every hour. 6° of error make a tenth of the distance: 10 miles in 100.',
      'Leeway: trail a thin line astern and read its angle to the boat’s own line.',
      'Draw the way on any paper with a grid, and round each position a circle of a tenth of the distance since the last sure one. You can be anywhere within it.',
    ],
  },
  captions: {
    sunPath: 'Sun path from northern latitudes, peak heights & sunrise-sunset bearings',
    solarTime: 'North of the tropics: hour hand to the sun, south lies halfway to 12',
    shadowTip: 'Shadow tips move eastward: use to find east',
    compassCheck: 'Check compass by sailing away from a floating object then back',
    compassCard: 'Makeshift compass card: a paper rose, with a pin whose shadow shows the sun',
    handAngles: 'Angles at arm’s length: little finger 1°, fist 10°, spread hand 20°',
    findPolaris: 'Finding Polaris: Pointers of the Big Dipper, 5× the pointer distance',
    southernCross: 'Southern Cross: 4½ times its length, then straight down to the horizon: south',
    sunDeclination: 'Solar declination throughout the year (N 23.4° to S 23.4°)',
    sunGlobe: 'Sun geographical position moves west at 15°/hour',
    measureLan: 'Noon is the middle between two equal heights of the sun',
    visibleRange: 'Visible range depends on eye height + object height',
    cloudCaps: 'Cloud caps over islands: signs of land beyond the horizon',
    courseErrors: 'Course error → off-track distance (6° = 10% rule)',
    leeway: 'Measuring leeway: stream a line over the stern',
    drPlot: 'Makeshift DR plot: each circle is what the position may be off',
  },
};
