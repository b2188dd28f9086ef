/** How to find direction and position without instruments, and what the drawings show. */
export const emergencyHelp = {
  howTo: {
    sun: [
      'The sun now stands at the bearing shown here. Point the bow at it, and that is your course. For another one turn by the difference, to the right for a higher figure. Look again every ten minutes: the bearing changes, fastest around noon.',
      'At local noon the sun bears exactly south or north. At sunrise and sunset it stands at the two bearings shown.',
      'Without this program: the tip of a stick’s shadow moves from west to east, and the shortest one lies exactly north and south. North of the tropics it points north, south of them south.',
    ],
    compass: [
      'Hold the course that you steer, and read where the sun stands over the compass, best while it is low. Never look into it: hold a thin stick upright over the middle of the card. Its shadow falls opposite the sun, so turn what it shows by 180°.',
      'The total error serves to steer: add a westerly one to the true course, take off an easterly one, and the compass shows the result. What remains of it after the variation is the deviation, from the iron on board. It is another one on each heading.',
      'No sun? In calm weather drop something that floats, motor straight away from it, then point the bow back at it. If the compass doesn’t show the opposite heading, it has a deviation: your magnetic heading away from the float was midway between the first reading and the opposite of the second. This doesn’t reveal a compass that is mounted askew.',
    ],
    lat: [
      'Noon sun: begin well before noon, measure the height again and again, and take the greatest. With a sextant on the sun’s lower edge add 0.2°.',
      'Never look into the sun, use a shadow: stand a stick upright on a level board, and divide its height by the length of the shadow. 0.27 means 15°, 0.58 30°, 0.84 40°, 1.00 45°, 1.19 50°, 1.73 60°, 2.75 70°, 5.67 80°.',
      'Polaris: its height above the horizon is the latitude. A fist at arm’s length is about 10° wide, a little finger about 1°.',
      'Length of the day: note when the sun’s upper edge appears in the morning and disappears in the evening, over a clear horizon. A boat that sails west has a longer day: subtract 4 minutes for each degree of longitude sailed to the west, and add 4 for each degree to the east.',
      'The Southern Cross gives south, not latitude. The two bright stars beside it tell it from the False Cross.',
    ],
    lng: [
      'The sun seems to stand still at noon. Note the time at one height in the morning, and again when the sun has sunk to the same height in the afternoon: noon is the middle. Going north or south in between shifts it by two minutes and more: heave to, or steer east or west.',
      'The watch must be right, and you must know how far it is from UTC. One minute is a quarter of a degree, up to 15 miles.',
    ],
    range: [
      'What you see first of a coast is its top. If you know its height, the distance shown here is where it comes over the horizon.',
      'A cloud that stands still while others drift often marks an island that is still below the horizon.',
    ],
    dr: [
      'Write down course, speed and time every hour. 6° of error make a tenth of the distance: 10 miles in 100.',
      'Leeway: trail a thin line astern and read its angle to the boat’s own line.',
      'Plot the track on any paper with a grid, and draw a circle round each position. Its radius is a tenth of the distance since the last certain position, and you can be anywhere within it.',
    ],
  },
  captions: {
    sunPath: 'Sun path from northern latitudes, peak heights & sunrise-sunset bearings',
    solarTime:
      'Watch on local sun time. North of the tropics: hour hand to the sun, south lies halfway to 12. South of them: 12 to the sun, north lies halfway to the hour hand',
    shadowTip: 'Shadow tips move eastward: use to find east',
    compassCheck: 'Check compass by sailing away from a floating object then back',
    compassCard: 'Makeshift compass card: a paper rose, with a pin whose shadow shows the sun',
    handAngles: 'Angles at arm’s length: little finger 1°, fist 10°, spread hand 20°',
    findPolaris: 'Finding Polaris: Pointers of the Big Dipper, 5× the pointer distance',
    southernCross:
      'Southern Cross: extend its longer axis 4½ times beyond its foot. South is straight below that point, on the horizon',
    sunDeclination: 'Solar declination throughout the year (N 23.4° to S 23.4°)',
    sunGlobe: 'Sun geographical position moves west at 15°/hour',
    measureLan: 'Noon is the middle between two equal heights of the sun',
    visibleRange: 'Visible range depends on eye height + object height',
    cloudCaps: 'Cloud caps over islands: signs of land beyond the horizon',
    courseErrors: 'Course error → off-track distance (6° = 10% rule)',
    leeway: 'Measuring leeway: stream a line over the stern',
    drPlot: 'Makeshift DR plot: each circle is the uncertainty of the position',
  },
};
